#pragma once

#include "../state/program_home.h"
#include "app_controller.h"
#include "app_state.h"
#include "dialogs.h"
#include "foreground_action_queue.h"
#include "services.h"
#include "toast_host.h"
#include "window_activity.h"

// What every folder gets of the program, for a test that makes just the objects that it wants.
struct TestServices {
  TestServices(AppState &state, const AppPaths &paths)
      : app(state), preferences(paths), secrets(paths), services{state,      app,    preferences, secrets,
                                                                 foreground, window, dialogs,     toasts} {}
  ~TestServices() { resultOf(preferences.pendingWrites()); }

  QString toast() const { return toasts.current().toMap()["message"].toString(); }

  AppController app;
  Preferences preferences;
  LocalSecretStore secrets;
  ForegroundActionQueue foreground;
  WindowActivity window;
  Dialogs dialogs;
  ToastHost toasts;
  const Services services;
};
