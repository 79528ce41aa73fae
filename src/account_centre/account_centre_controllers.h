#pragma once

#include <QCoroTask>
#include <QQmlEngine>
#include <functional>
#include <memory>

#include "clock.h"

class AccountHeaderController;
class AppearanceController;
class CommerceControllers;
struct Services;

// What the account's pages do through folders that stand below, or through the sign-in.
struct AccountCentreSurroundings {
  std::function<QCoro::Task<>()> logout = {};
};

// Who is signed in, and what he can do about his account.
class AccountCentreControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("account_header_controller.h")
  Q_MOC_INCLUDE("appearance_controller.h")
  Q_MOC_INCLUDE("commerce_controllers.h")
  Q_PROPERTY(AccountHeaderController *header READ header CONSTANT)
  Q_PROPERTY(AppearanceController *appearance READ appearance CONSTANT)
  Q_PROPERTY(CommerceControllers *commerce READ commerce CONSTANT)

  struct Parts;
  const std::unique_ptr<Parts> m_parts;
  AppearanceController &m_appearance;
  CommerceControllers &m_commerce;

 public:
  AccountCentreControllers(const Services &services, AppearanceController &appearance, CommerceControllers &commerce,
                           const AccountCentreSurroundings &surroundings, Clock now = &std::chrono::system_clock::now);
  ~AccountCentreControllers() override;

  AccountHeaderController *header() const;
  AppearanceController *appearance() const { return &m_appearance; }
  CommerceControllers *commerce() const { return &m_commerce; }
};
