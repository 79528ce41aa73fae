#include "connection.h"

#include <QElapsedTimer>

#include "app_log.h"
#include "app_state.h"
#include "core_control.h"
#include "failure_as.h"
#include "failure_type.h"
#include "failures.h"
#include "records/network_settings.h"
#include "time_limit.h"

// Why the core couldn't be started: something else was asked of it meanwhile, or a process whose end wasn't seen still
// stands in the way.
static bool hasCode(const std::exception_ptr &failure, const char *code) {
  const auto *known = failureAs<Failure>(failure);
  if (known && known->code() == code) return true;
  const auto *start = failureAs<CoreStartException>(failure);
  return start && start->cause && hasCode(start->cause, code);
}

namespace {

// Something is missing, of which the user has been told.
struct NothingToConnectBy : Failure {
  explicit NothingToConnectBy(const QString &code) : Failure(code, code) {}
};

}  // namespace

SetupActionController::SetupActionController(ConnectionTools tools, Limits limits)
    : m_tools(std::move(tools)), m_limits(limits), m_state(m_tools.state), m_clock(m_state, m_tools.api) {
  followSettings();
  connect(this, &SetupActionController::connectionFailed, this, &SetupActionController::forgetLostRight);
  connect(&m_clock, &RunningClock::answered, this, [this] { m_silences = 0; });
  connect(&m_clock, &RunningClock::unanswered, this, [this] {
    if (m_applies == 0) countSilence();
  });
}

QCoro::Task<> SetupActionController::toggleConnection() {
  const bool start = !isRunningRequested();
  if (start) useSystemProxy();
  return requestConnection(start);
}

QCoro::Task<> SetupActionController::autoConnect(Wanted proceed) {
  if (!proceed() || isRunningRequested()) co_return;
  useSystemProxy();
  diagEvent("connection.auto.requested");
  co_await submitConnectionRequest(true, true);
}

void SetupActionController::useSystemProxy() {
  m_state.networkSettingProvider.update(
      [this](NetworkProps &network) { network.systemProxy = m_state.patchClashConfigProvider.read().mixedPort != 0; });
}

QCoro::Task<> SetupActionController::requestConnection(bool running, bool rethrow) {
  emit connectionRequested();
  return submitConnectionRequest(running, rethrow);
}

QCoro::Task<> SetupActionController::submitConnectionRequest(bool running, bool rethrow) {
  m_events.begin();
  if (running && !(m_state.initProvider.read() && m_tools.surroundings.mayConnect())) co_return;
  const Wanted current = m_present = m_requests.begin();
  m_endedWithCore = false;
  diagEvent("connection.requested", {{"running", running},
                                     {"has_profile", m_state.currentProfileIdProvider.read().has_value()},
                                     {"system_proxy_requested", m_state.networkSettingProvider.read().systemProxy},
                                     {"tun_requested", m_state.tunActiveProvider.read()},
                                     {"mode", m_state.patchClashConfigProvider.read().mode}});
  // A new connection gets a new document. Another request may end an apply that somebody still waits for.
  if (running)
    m_later.cancel("applyProfile");
  else if (m_applies > 0 || m_state.coreStatusProvider.read() == CoreStatus::connecting)
    applySoon(false);
  changeTogether([&] {
    m_state.connectionPendingProvider.set(running);
    m_clock.stop();
  });
  try {
    co_await (running ? startConnection(current, rethrow) : stopConnection(current));
  } catch (const SupersededRequest &) {
  }
}

QCoro::Task<> SetupActionController::startConnection(Wanted current, bool rethrow) {
  const auto connected = co_await whileWanted(current, outcomeOf(connectNow(current)));
  if (!connected.failure) co_return;
  if (rethrow && isPreparationPhase())
    co_await requestConnection(false);
  else
    co_await handleConnectionFailure(connected.failure);
  if (rethrow) connected.get();
}

QCoro::Task<> SetupActionController::connectNow(Wanted current) {
  m_failedStage.clear();
  const auto found = co_await whileWanted(current, outcomeOf(m_tools.surroundings.findProfile()));
  if (found.value == false || !m_state.currentProfileProvider.read()) throw NothingToConnectBy("no_current_profile");
  co_await startCore(current);
  // On a Wi-Fi where the user wants no connection it waits for another one. A change of that is a new request.
  if (m_state.suspendProvider.read()) {
    applySoon(false);  // its nodes can be chosen already
    co_await whileWanted(current, m_tools.surroundings.systemProxySettled());
    co_await whileWanted(current, switchListener(false, current));
    co_return diagEvent("connection.suspended", {{"reason", "excluded_ssid"}});
  }
  for (int attempts = 0; attempts < 3;) {
    PatchClashConfig settings = m_state.patchClashConfigProvider.read();
    const int revision = m_listenerRevision;
    const auto sameTun = [=, this] { return revision == m_listenerRevision; };
    const auto sameSettings = [=, this] { return m_state.patchClashConfigProvider.read() == settings; };
    const Wanted unchanged = [=] { return current() && sameTun() && sameSettings(); };

    const auto attempt = co_await whileWanted(current, outcomeOf(tryToConnect(current, unchanged)));
    if (attempt.failure && sameTun()) attempt.get();
    if (attempt.value.value_or(false)) co_return;
    // A few presses on the modes are no reason to give up.
    settings.mode = m_state.patchClashConfigProvider.read().mode;
    if (attempt.failure)
      attempts = 0;
    else if (!sameTun() || m_state.patchClashConfigProvider.read() != settings)
      ++attempts;
  }
  throw std::runtime_error("Listener configuration changed during startup");
}

QCoro::Task<> SetupActionController::startCore(Wanted current) {
  if (!m_needsNewCore) return bringCoreUp(current);
  // An apply that is under way would lose its core.
  return configurationQueue.run([=, this] { return bringCoreUp(current); });
}

QCoro::Task<> SetupActionController::bringCoreUp(Wanted current) {
  throwIfUnwanted(current);
  for (bool mayStop = true;;) {
    const bool anew = std::exchange(m_needsNewCore, false);
    const auto started =
        co_await whileWanted(current, outcomeOf(anew ? m_tools.control.restartCore() : m_tools.control.start(current)));
    if (!started.failure) co_return;
    if (hasCode(started.failure, "core_preparation_superseded")) continue;
    if (!mayStop || !hasCode(started.failure, "process_exit_unconfirmed")) started.get();
    mayStop = false;
    co_await whileWanted(current, m_tools.control.stop());
  }
}

// False if the settings have changed meanwhile.
QCoro::Task<bool> SetupActionController::tryToConnect(Wanted current, Wanted unchanged) {
  co_await whileWanted(current, applyInTurn({.force = true, .silent = true, .stillWanted = current}));
  if (!unchanged()) co_return false;
  const bool hasNode = co_await whileWanted(current, m_tools.surroundings.findNode());
  if (!hasNode) throw NothingToConnectBy("no_node_chosen");
  if (!unchanged()) co_return false;
  co_await whileWanted(current, switchListener(true, current));
  if (!unchanged()) co_return false;
  co_await whileWanted(current, waitForLocalListener(m_state.patchClashConfigProvider.read().mixedPort, unchanged));
  if (!unchanged()) co_return false;

  changeTogether([this] {
    m_state.connectionPendingProvider.set(false);
    m_clock.start();
  });
  diagEvent("connection.ready", {{"port", m_state.patchClashConfigProvider.read().mixedPort}});
  endWithoutCore();
  co_return true;
}

QCoro::Task<> SetupActionController::handleConnectionFailure(std::exception_ptr failure) {
  const int port = m_state.patchClashConfigProvider.read().mixedPort;
  diagEvent("connection.failed", coreFailureFields(failure, {{"port", port}}));
  m_state.networkSettingProvider.update([](NetworkProps &network) { network.systemProxy = false; });

  // It would hang at each further try.
  if (hangsAtProfile(failure)) endSilentCore();

  QCoro::Task<> stopping = requestConnection(false);
  const Wanted stillStopped = m_present;
  const auto stopped = co_await outcomeOf(std::move(stopping));
  if (stopped.failure) diagEvent("connection.failure_cleanup.failed", {{"error_type", failureType(stopped.failure)}});
  if (stillStopped() && !failureAs<NothingToConnectBy>(failure)) emit connectionFailed(failure, port);
}

QCoro::Task<> SetupActionController::stopConnection(Wanted current) {
  QElapsedTimer time;
  time.start();
  const auto tell = [&](const char *event, Json more = Json::object()) {
    Json fields{{"reason", "connection_stop"}, {"strategy", "core_listener_stop"}};
    fields.update(more);
    diagEvent(event, fields);
  };
  tell("connection.cleanup.started", {{"separate_close_requested", false}});
  if (isCoreConnected()) co_await whileWanted(m_exists, m_tools.surroundings.systemProxySettled());
  const auto closed = co_await whileWanted(m_exists, outcomeOf(closeListener(current)));
  if (closed.failure)
    tell("connection.cleanup.failed", {{"elapsed_ms", time.elapsed()}, {"error_type", failureType(closed.failure)}});
  closed.get();
  if (!current()) co_return tell("connection.cleanup.superseded", {{"elapsed_ms", time.elapsed()}});

  tell("connection.cleanup.completed", {{"elapsed_ms", time.elapsed()}});
  if (isCoreConnected()) m_tools.api.resetTraffic();
  m_clock.resetTraffic();
  m_state.checkIpNumProvider.update([](int &number) { ++number; });
}

// A core that can't close its port is ended.
QCoro::Task<> SetupActionController::closeListener(Wanted current) {
  const auto closed = co_await whileWanted(m_exists, outcomeOf(switchListener(false, current)));
  if (closed.failure && current()) co_await m_tools.control.stop();
}

void SetupActionController::endWithoutCore() {
  if (m_applies > 0) return;
  const std::exception_ptr loss = std::exchange(m_coreLoss, {});
  const bool isCoreGone = m_state.coreStatusProvider.read() == CoreStatus::disconnected;
  if (!isCoreGone || !m_state.isStartProvider.read()) return;
  detach(requestConnection(false));
  m_endedWithCore = true;
  if (loss) emit connectionFailed(loss, m_state.patchClashConfigProvider.read().mixedPort);
}

// The core's file was replaced since the user gave it its right for TUN. The next attempt asks him again.
void SetupActionController::forgetLostRight(const std::exception_ptr &failure) {
  const auto *refusal = failureAs<CoreMethodException>(failure);
  if (!refusal || !refusal->details.is_object()) return;
  const bool isOfTun = refusal->details.value("listener", Json()) == "tun";
  if (isOfTun && refusal->details.value("reason", Json()) == "access_denied")
    m_state.authorizedTunEnableProvider.set(TunAuthorizationState::none);
}

// A single one may be a long document, or a computer that slept.
void SetupActionController::countSilence() {
  if (++m_silences >= 2) endSilentCore();
}

void SetupActionController::endSilentCore() {
  m_silences = 0;
  m_tools.api.giveUp("core_silent", "The core doesn't answer");
}

// Whether the core was silent while it read the profile.
bool SetupActionController::hangsAtProfile(const std::exception_ptr &failure) const {
  return failureAs<TimedOut>(failure) && m_failedStage == "profile_prepare";
}

bool SetupActionController::isCoreConnected() const {
  return m_state.coreStatusProvider.read() == CoreStatus::connected;
}

bool SetupActionController::effectiveTunEnabled() const {
  return m_state.tunActiveProvider.read() && isRunningRequested() &&
         m_state.authorizedTunEnableProvider.read() == TunAuthorizationState::authorized;
}

bool SetupActionController::isPreparationPhase() const {
  return QStringList{"profile_refresh", "setup_state", "profile_prepare"}.contains(m_failedStage);
}

bool SetupActionController::isRunningRequested() const { return m_state.isRunningRequestedProvider.read(); }
