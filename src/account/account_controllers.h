#pragma once

#include <QQmlEngine>
#include <memory>

#include "clock.h"

class AccountHeaderController;
struct AppState;
class AppController;
class AuthSessionController;
class BackendControllers;
class Dialogs;
class LocalSecretStore;
class LoginPageController;
class OfflineModePanelController;
class Preferences;
struct SignInSurroundings;
class SubscriptionSnapshotState;
class ToastHost;

// The sign-in, and what the account's pages show.
class AccountControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("account_header_controller.h")
  Q_MOC_INCLUDE("login_page_controller.h")
  Q_MOC_INCLUDE("offline_mode_panel_controller.h")
  Q_PROPERTY(AuthSessionController *session READ shownSession CONSTANT)
  Q_PROPERTY(LoginPageController *login READ login CONSTANT)
  Q_PROPERTY(AccountHeaderController *header READ header CONSTANT)
  Q_PROPERTY(OfflineModePanelController *offline READ offline CONSTANT)

  struct Parts;
  const std::unique_ptr<Parts> m_parts;

 public:
  AccountControllers(AppState &state, AppController &app, Preferences &preferences, LocalSecretStore &secrets,
                     BackendControllers &backend, SubscriptionSnapshotState &snapshots, Dialogs &dialogs,
                     ToastHost &toasts, const SignInSurroundings &surroundings,
                     Clock now = &std::chrono::system_clock::now);
  ~AccountControllers() override;

  AuthSessionController &session;
  AccountHeaderController *header() const;

  // Once the language has changed: the texts that stand here are made anew.
  void retranslate();

 private:
  LoginPageController *login() const;
  OfflineModePanelController *offline() const;
  AuthSessionController *shownSession() const { return &session; }
};
