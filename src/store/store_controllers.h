#pragma once

#include <QQmlEngine>

// What the partner sells: accounts, memberships, numbers and addresses.
class StoreControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")

 public:
  StoreControllers();
  ~StoreControllers() override;
};
