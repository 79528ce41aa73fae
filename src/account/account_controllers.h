#pragma once

#include <QQmlEngine>
#include <memory>

#include "clock.h"

class AuthSessionController;
class BackendControllers;
class LoginHelpController;
class LoginPageController;
class OfflineModePanelController;
struct Services;
struct SignInSurroundings;
class SubscriptionSnapshotState;

// The sign-in, and what the account's pages show.
class AccountControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("login_help_controller.h")
  Q_MOC_INCLUDE("login_page_controller.h")
  Q_MOC_INCLUDE("offline_mode_panel_controller.h")
  Q_PROPERTY(AuthSessionController *session READ shownSession CONSTANT)
  Q_PROPERTY(LoginPageController *login READ login CONSTANT)
  Q_PROPERTY(LoginHelpController *help READ help CONSTANT)
  Q_PROPERTY(OfflineModePanelController *offline READ offline CONSTANT)

  struct Parts;
  const std::unique_ptr<Parts> m_parts;

 public:
  AccountControllers(const Services &services, BackendControllers &backend, SubscriptionSnapshotState &snapshots,
                     const SignInSurroundings &surroundings, Clock now = &std::chrono::system_clock::now);
  ~AccountControllers() override;

  AuthSessionController &session;

 private:
  LoginPageController *login() const;
  LoginHelpController *help() const;
  OfflineModePanelController *offline() const;
  AuthSessionController *shownSession() const { return &session; }
};
