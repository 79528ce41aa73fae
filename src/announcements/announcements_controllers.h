#pragma once

#include <QQmlEngine>

// What the operator has to say.
class AnnouncementsControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")

 public:
  AnnouncementsControllers();
  ~AnnouncementsControllers() override;
};
