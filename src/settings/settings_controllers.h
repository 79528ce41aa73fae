#pragma once

#include <QQmlEngine>

// The pages on which the program is set up.
class SettingsControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")

 public:
  SettingsControllers();
  ~SettingsControllers() override;
};
