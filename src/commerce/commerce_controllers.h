#pragma once

#include <QQmlEngine>
#include <memory>

class BackendControllers;
struct Services;

// Plans and how they are bought, orders, traffic and invitations.
class CommerceControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")

  struct Parts;
  const std::unique_ptr<Parts> m_parts;

 public:
  CommerceControllers(const Services &services, BackendControllers &backend);
  ~CommerceControllers() override;
};
