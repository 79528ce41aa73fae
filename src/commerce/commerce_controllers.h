#pragma once

#include <QQmlEngine>

// Plans and how they are bought, orders, traffic and invitations.
class CommerceControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")

 public:
  CommerceControllers();
  ~CommerceControllers() override;
};
