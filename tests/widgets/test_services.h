#pragma once

#include "../state/program_home.h"
#include "app_controller.h"
#include "app_state.h"
#include "dialogs.h"
#include "foreground_action_queue.h"
#include "services.h"
#include "toast_host.h"
#include "web_links.h"
#include "window_activity.h"

// What every folder gets of the program, for a test that makes just the objects that it wants.
struct TestServices {
  TestServices(AppState &state, const AppPaths &paths)
      : app(state), preferences(paths), secrets(paths), dialogs(state), services{state,   app,        preferences,
                                                                                 secrets, foreground, window,
                                                                                 dialogs, toasts,     links} {}
  ~TestServices() { resultOf(preferences.pendingWrites()); }

  QString toast() const { return toasts.current().toMap()["message"].toString(); }

  AppController app;
  Preferences preferences;
  LocalSecretStore secrets;
  ForegroundActionQueue foreground;
  WindowActivity window;
  Dialogs dialogs;
  ToastHost toasts;
  QStringList openedPages;  // in the system's browser
  WebLinks links{dialogs, [this](const QString &address) { return openPage(address); }};
  const Services services;

 private:
  QCoro::Task<bool> openPage(QString address) {
    openedPages.append(address);
    co_return true;
  }
};

struct ProgramOnDisk {
  std::shared_ptr<const ProgramHome> disk;  // for another start on the same computer
  const ProgramHome &home = *disk;
  AppState state;
};

// All of that on a computer of its own.
struct TestProgram : ProgramOnDisk, TestServices {
  explicit TestProgram(std::shared_ptr<const ProgramHome> disk = std::make_shared<const ProgramHome>())
      : ProgramOnDisk{std::move(disk)}, TestServices(state, home.paths()) {}
};
