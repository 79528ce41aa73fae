#pragma once

#include "core_control.h"
#include "core_events.h"
#include "memory_poller.h"

// The way to the core, each part made of those before it.
struct CoreControllers {
  CoreControllers(AppState &state, const WindowActivity &window, const AppPaths &paths, const CommandRunner &system,
                  const CoreSurroundings &surroundings);

  QCoro::Task<> close();  // for good
  void kill();            // last of all, a core whose end wasn't seen

  IpcServer server;
  CoreProcessHost host;
  CoreRpcClient client;
  CoreApi api;
  CoreEvents events;
  CoreActionController control;
  MemoryPoller memory;
};
