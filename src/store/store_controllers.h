#pragma once

#include <QQmlEngine>
#include <memory>

#include "deployment.h"

class BackendControllers;
struct Services;
class SolvaStoreHomeController;

// What the partner sells: accounts, memberships, numbers and addresses.
class StoreControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("solva_store_home_controller.h")
  Q_PROPERTY(SolvaStoreHomeController *home READ home CONSTANT)

  struct Parts;
  const std::unique_ptr<Parts> m_parts;

 public:
  StoreControllers(const Services &services, BackendControllers &backend, const Deployment::Store &store);
  ~StoreControllers() override;

  SolvaStoreHomeController *home() const;
};
