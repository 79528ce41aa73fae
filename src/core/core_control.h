#pragma once

#include "command_runner.h"
#include "core_api.h"
#include "core_surroundings.h"
#include "serial_task_queue.h"

struct AppState;

// Brings the core to where it can take a configuration: it runs, finds its folder prepared, and knows it. Keeps
// `coreStatusProvider` in step. What is asked for is done in order, one after another.
class CoreActionController : public QObject {
  Q_OBJECT
 public:
  struct Outside {
    QString shippedGeoData;  // a folder that may be missing
    CommandRunner system;
    std::chrono::milliseconds initLimit = std::chrono::seconds(15);
  };
  CoreActionController(AppState &state, const AppPaths &paths, const CoreApi &api, Outside outside,
                       CoreSurroundings surroundings);

  // For work that needs the core. With a connected one it returns at once. Throws CoreStartException, and that with
  // "core_preparation_superseded" if the work isn't current any more or something else was asked for meanwhile.
  QCoro::Task<> start(Wanted isCurrent = {});

  // At the start of the program. A failure is shown, not thrown.
  QCoro::Task<> startAndInitialize();

  QCoro::Task<> restartCore();  // throws CoreStartException
  QCoro::Task<> stop();         // throws DesktopCoreFailure

 private:
  using Lifecycle = QCoro::Task<CoreLifecycleResult> (CoreApi::*)() const;

  QCoro::Task<> queue(Lifecycle request, Wanted isCurrent = {});
  QCoro::Task<> bringUp(Lifecycle request, int generation, Wanted isCurrent);
  QCoro::Task<> prepare(Lifecycle request, Wanted latest);
  QCoro::Task<bool> initialize();
  QCoro::Task<> end();

  AppState &m_state;
  const AppPaths m_paths;
  const CoreApi &m_api;
  const Outside m_outside;
  const CoreSurroundings m_surroundings;
  int m_generation = 0;  // one more with each stop and each new start
  Existence m_exists;
  SerialTaskQueue m_queue;
};
