#pragma once

#include <QQmlEngine>

// Help from people: the chat, and the tickets.
class SupportControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")

 public:
  SupportControllers();
  ~SupportControllers() override;
};
