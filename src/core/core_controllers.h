#pragma once

#include <QCoroTask>
#include <memory>

#include "core_surroundings.h"

struct AppState;
class AppPaths;
class CommandRunner;
class CoreActionController;
class CoreApi;
class CoreProcessHost;
class MemoryPoller;
class WindowActivity;

// The way to the core.
class CoreControllers {
  struct Parts;
  const std::unique_ptr<Parts> m_parts;

 public:
  CoreControllers(AppState &state, const WindowActivity &window, const AppPaths &paths, const CommandRunner &system,
                  const CoreSurroundings &surroundings);
  ~CoreControllers();

  void begin();           // brings the core up
  QCoro::Task<> close();  // for good
  void kill();            // last of all, a core whose end wasn't seen

  CoreProcessHost &host;
  CoreApi &api;
  CoreActionController &control;
  MemoryPoller &memory;
};
