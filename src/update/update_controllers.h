#pragma once

#include <QQmlEngine>

// New versions of the program.
class UpdateControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")

 public:
  UpdateControllers();
  ~UpdateControllers() override;
};
