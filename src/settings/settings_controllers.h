#pragma once

#include <QQmlEngine>
#include <memory>

struct AppState;
class AppearanceController;
class Dialogs;

// This folder's controllers: the program makes them, its pages read them.
class SettingsControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("appearance_controller.h")
  Q_PROPERTY(AppearanceController *appearance READ appearance CONSTANT)

 public:
  SettingsControllers(AppState &state, Dialogs &dialogs);
  ~SettingsControllers() override;

  AppearanceController *appearance() const { return m_appearance.get(); }

 private:
  const std::unique_ptr<AppearanceController> m_appearance;
};
