#pragma once

#include <QQmlEngine>
#include <memory>

struct AppState;
class AppController;
class AuthSessionController;
class BackendControllers;
class LocalSecretStore;
class Preferences;
struct SignInSurroundings;
class SubscriptionSnapshotState;

// The sign-in, and what the account's pages show.
class AccountControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("auth_session_controller.h")
  Q_PROPERTY(AuthSessionController *session READ shownSession CONSTANT)

  struct Parts;
  const std::unique_ptr<Parts> m_parts;

 public:
  AccountControllers(AppState &state, AppController &app, Preferences &preferences, LocalSecretStore &secrets,
                     BackendControllers &backend, SubscriptionSnapshotState &snapshots,
                     const SignInSurroundings &surroundings);
  ~AccountControllers() override;

  AuthSessionController &session;

 private:
  AuthSessionController *shownSession() const { return &session; }
};
