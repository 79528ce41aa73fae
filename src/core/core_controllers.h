#pragma once

#include <QCoroTask>
#include <memory>

#include "core_surroundings.h"

struct AppState;
class AppDatabase;
class AppPaths;
class CommandRunner;
class CoreActionController;
class CoreApi;
class CoreGroups;
class CoreProcessHost;
class MemoryPoller;
class ProfileList;
class SetupActionController;

// The way to the core, and the connection.
class CoreControllers {
  struct Parts;
  const std::unique_ptr<Parts> m_parts;

 public:
  CoreControllers(AppState &state, AppDatabase &database, ProfileList &profiles, const AppPaths &paths,
                  const CommandRunner &system, const QString &defaultTestUrl, const CoreSurroundings &surroundings);
  ~CoreControllers();

  QCoro::Task<> begin();  // brings the core up, with the current profile
  QCoro::Task<> close();  // for good
  void kill();            // last of all, a core whose end wasn't seen

  CoreProcessHost &host;
  CoreApi &api;
  CoreActionController &control;
  CoreGroups &groups;
  SetupActionController &connection;
  MemoryPoller &memory;
};
