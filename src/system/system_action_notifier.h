#pragma once

#include "launch_at_login.h"
#include "preference_store.h"

struct AppState;

// The user's switches that reach into the system, wherever they stand: on a page, in the tray menu, on a hot key.
class SystemActionNotifier {
 public:
  SystemActionNotifier(AppState &state, PreferenceStore &store, LaunchAtLoginController::LoginItem loginItem)
      : m_state(state), m_store(store), m_launchAtLogin(std::move(loginItem)) {}

  void toggleSystemProxy();
  void toggleTun();

  // Throws AutoLaunchException, and the setting is as it was before.
  QCoro::Task<> setLaunchAtLogin(bool enabled);
  // To the opposite of what the system really has.
  QCoro::Task<> toggleLaunchAtLogin();
  // Takes over what the system really has.
  QCoro::Task<> refreshLaunchAtLogin();

 private:
  QCoro::Task<> persistLaunchAtLogin(bool enabled);

  AppState &m_state;
  PreferenceStore &m_store;
  LaunchAtLoginController m_launchAtLogin;
  Existence m_exists;
};
