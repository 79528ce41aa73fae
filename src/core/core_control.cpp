#include "core_control.h"

#include "app_state.h"
#include "core_home.h"
#include "failure_type.h"
#include "time_limit.h"

static CoreStartException superseded() { return CoreStartException("core_preparation_superseded"); }

CoreActionController::CoreActionController(AppState &state, const AppPaths &paths, const CoreApi &api, Outside outside,
                                           CoreSurroundings surroundings)
    : m_state(state),
      m_paths(paths),
      m_api(api),
      m_outside(std::move(outside)),
      m_surroundings(std::move(surroundings)) {}

QCoro::Task<> CoreActionController::start(Wanted isCurrent) { return queue(&CoreApi::start, std::move(isCurrent)); }

QCoro::Task<> CoreActionController::startAndInitialize() {
  const int generation = ++m_generation;
  const auto started = co_await whileWanted(m_exists, outcomeOf(queue(&CoreApi::start)));
  if (!started.failure || generation != m_generation) co_return;
  appLog("The core's start failed: " + failureText(started.failure), LogLevel::warning);
  m_surroundings.showToast(qtTrId("networkDiagnosticCoreNotRunning"));
}

QCoro::Task<> CoreActionController::restartCore() {
  ++m_generation;
  return queue(&CoreApi::restart);
}

QCoro::Task<> CoreActionController::stop() {
  ++m_generation;
  return m_queue.run([this] { return end(); });
}

QCoro::Task<> CoreActionController::queue(Lifecycle request, Wanted isCurrent) {
  return m_queue.run([=, this, generation = m_generation] { return bringUp(request, generation, isCurrent); });
}

QCoro::Task<> CoreActionController::bringUp(Lifecycle request, int generation, Wanted isCurrent) {
  // Once it is begun, it is finished for whoever needs the core next.
  const Wanted latest = [=, this] { return generation == m_generation; };
  if (!latest() || (isCurrent && !isCurrent())) throw superseded();
  if (request == &CoreApi::start && m_state.coreStatusProvider.read() == CoreStatus::connected) co_return;

  m_state.coreStatusProvider.set(CoreStatus::connecting);
  const auto prepared = co_await whileWanted(m_exists, outcomeOf(prepare(request, latest)));
  if (!prepared.failure)
    m_state.coreStatusProvider.set(CoreStatus::connected);
  else if (latest())
    m_state.coreStatusProvider.set(CoreStatus::disconnected);
  prepared.get();
}

QCoro::Task<> CoreActionController::prepare(Lifecycle request, Wanted latest) {
  const auto started = co_await whileWanted(m_exists, outcomeOf((m_api.*request)()));
  if (started.failure) throw CoreStartException("core_start_failed", started.failure);
  if (!latest() || started.value->outcome == CoreLifecycleOutcome::superseded) throw superseded();

  const auto initialized = co_await whileWanted(m_exists, outcomeOf(withTimeLimit(initialize(), m_outside.initLimit)));
  if (!latest()) throw superseded();
  // The core may have ended right after its last answer.
  if (!initialized.failure && *initialized.value && m_api.isRunning()) co_return;
  // The next start shall begin with a new process.
  co_await whileWanted(m_exists, outcomeOf(m_api.stop()));
  throw CoreStartException("core_init_failed", initialized.failure);
}

QCoro::Task<bool> CoreActionController::initialize() {
  if (co_await whileWanted(m_exists, m_api.getIsInit())) co_return true;
  co_await whileWanted(m_exists, prepareCoreHome(m_paths, m_outside.shippedGeoData, m_outside.system));
  const bool accepted = co_await whileWanted(m_exists, m_api.initCore(m_state.versionProvider.read()));
  appLog(QStringLiteral("init result: ") + (accepted ? "true" : "false"));
  co_return accepted;
}

QCoro::Task<> CoreActionController::end() {
  const auto stopped = co_await whileWanted(m_exists, outcomeOf(m_api.stop()));
  m_state.coreStatusProvider.set(CoreStatus::disconnected);
  stopped.get();
}
