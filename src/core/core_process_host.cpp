#include "core_process_host.h"

#include "time_limit.h"

using namespace std::chrono;
using enum LifecycleTarget;

static bool wantsCore(LifecycleTarget target) { return target == running || target == restarted; }

CoreProcessHost::CoreProcessHost(IpcServer &server, const QString &executable, CoreProcessLimits limits)
    : m_server(server), m_executable(executable), m_limits(limits) {
  connect(&server, &IpcServer::connected, this, &CoreProcessHost::tellChange);
  connect(&server, &IpcServer::disconnected, this, [this] { failSession("unexpected_disconnect"); });
  connect(&server, &IpcServer::failed, this, [this](const QString &error) { giveUp("transport_failed", error); });
}

QCoro::Task<CoreLifecycleResult> CoreProcessHost::request(LifecycleTarget target) {
  if (m_latest.target == closed) throw failure("lifecycle_closed", DesktopCorePhase::closed);
  m_latest = {m_latest.revision + 1, target};
  m_requests.append(m_latest);
  const SharedResult<CoreLifecycleResult> result = m_latest.result;
  tellChange();
  if (!m_working) detach(work());
  co_return co_await result.join();
}

std::optional<CoreSession> CoreProcessHost::session() const {
  return m_phase == DesktopCorePhase::running ? std::optional(m_session) : std::nullopt;
}

void CoreProcessHost::giveUp(const QString &code, const QString &reason) {
  failSession(code, std::make_exception_ptr(std::runtime_error(reason.toStdString())));
}

void CoreProcessHost::kill() {
  if (m_process) (*m_process)->kill();
}

QCoro::Task<> CoreProcessHost::work() {
  m_working = true;
  while (!m_requests.isEmpty()) {
    const Request request = m_latest;
    const auto reached = co_await whileWanted(m_exists, outcomeOf(reach(request.target)));
    const bool isLatest = request.revision == m_latest.revision;
    if (reached.failure) {
      if (isLatest) m_phase = DesktopCorePhase::failed;
      if (isLatest || m_latest.target != closed) refuse(request.revision, reached.failure);
    } else if (*reached.value == m_latest.target || (*reached.value == restarted && m_latest.target == running)) {
      answer();
    }
  }
  m_working = false;
}

// Gives what was reached, which may be something newer than the target.
QCoro::Task<LifecycleTarget> CoreProcessHost::reach(LifecycleTarget target) {
  if (target == running && m_phase == DesktopCorePhase::running) co_return running;
  co_await whileWanted(m_exists, end());
  if (isCoreWanted() && co_await whileWanted(m_exists, start())) co_return restarted;
  m_phase = target == closed ? DesktopCorePhase::closed : DesktopCorePhase::idle;
  co_return target == closed ? closed : stopped;
}

// Answers false if the core was no longer wanted before it had connected.
QCoro::Task<bool> CoreProcessHost::start() {
  m_phase = DesktopCorePhase::starting;
  const auto connected = co_await whileWanted(m_exists, outcomeOf(launch()));
  if (m_phase == DesktopCorePhase::running) co_return true;

  const DesktopCoreFailure failed = failure("start_failed", DesktopCorePhase::starting, connected.failure);
  co_await whileWanted(m_exists, end());
  if (connected.failure) throw failed;
  co_return false;
}

QCoro::Task<> CoreProcessHost::launch() {
  m_server.listen();
  m_process = startCore(m_executable, m_server.path());
  m_session = {newSessionToken(), (*m_process)->processId()};
  emit processStarted(m_session.processId);
  connect(m_process->operator->(), &QProcess::finished, this, [this] {
    tellChange();
    failSession("unexpected_disconnect");  // a process that the core has started may hold the connection
  });
  co_await whileWanted(m_exists, m_process->started());

  const auto deadline = steady_clock::now() + m_limits.connection;
  while (isCoreWanted() && !m_server.connection()) {
    if (!isRunning()) throw std::runtime_error("Core ended before it had connected");
    const auto left = std::max(0ms, ceil<milliseconds>(deadline - steady_clock::now()));
    co_await whileWanted(m_exists, withTimeLimit(m_change.join(), left, "Core transport connection timed out"));
  }
  if (!isCoreWanted()) co_return;
  m_session.connection = m_server.connection();
  m_phase = DesktopCorePhase::running;
}

QCoro::Task<> CoreProcessHost::end() {
  if (!m_process) co_return;
  m_phase = DesktopCorePhase::stopping;
  co_await whileWanted(m_exists, endCore(m_process, m_limits));
  if (isRunning() && m_latest.target != closed) throw failure("process_exit_unconfirmed", DesktopCorePhase::stopping);
  m_server.close();
  m_process.reset();
}

void CoreProcessHost::answer() {
  for (const Request &request : std::exchange(m_requests, {})) {
    const bool wantedTheSame =
        request.target == m_latest.target || (wantsCore(request.target) && wantsCore(m_latest.target));
    const auto outcome = request.revision == m_latest.revision ? CoreLifecycleOutcome::applied
                         : wantedTheSame                       ? CoreLifecycleOutcome::coalesced
                                                               : CoreLifecycleOutcome::superseded;
    request.result.succeed({request.revision, outcome, session()});
  }
}

void CoreProcessHost::refuse(int revision, const std::exception_ptr &failure) {
  while (!m_requests.isEmpty() && m_requests.first().revision <= revision)
    m_requests.takeFirst().result.settle({.failure = failure});
}

void CoreProcessHost::tellChange() { std::exchange(m_change, SharedResult<>()).succeed(); }

void CoreProcessHost::failSession(const QString &code, std::exception_ptr cause) {
  if (m_phase != DesktopCorePhase::running) return;
  const DesktopCoreFailure ended = failure(code, m_phase, std::move(cause));
  m_phase = DesktopCorePhase::failed;
  m_server.close();  // nobody else shall take its place
  detach(endCore(m_process, m_limits));
  emit sessionFailed(ended);
}

DesktopCoreFailure CoreProcessHost::failure(const QString &code, DesktopCorePhase phase,
                                            std::exception_ptr cause) const {
  return {code, phase, m_latest.revision, m_process ? std::optional(m_session) : std::nullopt, std::move(cause)};
}

bool CoreProcessHost::isRunning() const { return (*m_process)->state() != QProcess::NotRunning; }

bool CoreProcessHost::isCoreWanted() const { return wantsCore(m_latest.target); }
