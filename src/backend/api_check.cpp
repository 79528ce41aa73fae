/*
 * Probes the backend's hosts with a request that needs no sign-in and tells which of them answer.
 * A check first gets a configuration, then starts a probe for each host in it and gathers the
 * results. The first host found reachable is recorded in the registry, where later requests look
 * for their order, and answered is called. Checks go through one shared task, and how long a
 * result stays fresh depends on whether a host answered.
 */
#include "api_check.h"

#include <algorithm>

#include "endpoint.h"
#include "request_trace.h"
#include "time_limit.h"

using namespace std::chrono_literals;

constexpr HttpLimits limits{.connect = 3s, .send = 3s, .receive = 3s, .whole = 3s};
constexpr auto freshFor = 30s;
constexpr std::array pauses{30s, 60s, 120s, 300s};  // while no host answers

// The order of the tests matters: value() throws on anything but an object, and reading "status"
// from a constant object requires that the key exists. Upper and lower case are the same here, so
// "SUCCESS" passes too.
static bool isGuestConfig(const Json &body) {
  return body.is_object() && body.value("data", Json()).is_object() && body.value("status", Json()).is_string() &&
         jsonToText(body["status"]).toLower() == "success";
}

static QCoro::Task<> expectBackend(HttpClient &http, HttpRequest request) {
  const HttpResponse answer = expectSuccess(co_await http.send(request));
  // Text that isn't JSON is reported with the status it came with, even 200, while readable JSON
  // of another shape is a FormatError.
  const auto body = co_await outcomeOf(readJsonBody(answer));
  // Some networks put a page of theirs in the way.
  if (!body.value) throw HttpFailure({.kind = ApiNetworkFailure::http, .httpStatus = answer.status});
  if (!isGuestConfig(*body.value)) throw FormatError("Probe unavailable");
}

int RemoteConfigCheckResult::reachableCount() const {
  return std::count_if(results.begin(), results.end(), [](const auto &result) { return result.reachable; });
}

ApiCheck::ApiCheck(HttpClient &http, RemoteConfigService &config, ApiEndpointRegistry &registry,
                   ForegroundActionQueue &queue, Clock now)
    : m_http(http),
      m_config(config),
      m_registry(registry),
      m_queue(queue),
      m_check({.freshFor = [this](const auto &result) { return lifetimeOf(result); }, .now = std::move(now)}) {}

QCoro::Task<RemoteConfigCheckResult> ApiCheck::checkRemoteConfig(bool force, Wanted stillWanted) {
  const int network = m_queue.networkChangeCount();
  // The new count is stored at once, so only the first check after a change is forced: with 2
  // stored and 3 counted it is, and the next one compares 3 with 3.
  const bool isOtherNetwork = std::exchange(m_network, network) != network;
  return m_check.run([=, this] { return check(force); }, stillWanted, force || isOtherNetwork);
}

std::chrono::seconds ApiCheck::lifetimeOf(const RemoteConfigCheckResult &result) {
  if (result.reachableCount() > 0) {
    m_unreachable = 0;
    return freshFor;
  }
  // Results without a reachable host stay fresh for 30, 60, 120 and then 300 seconds each time;
  // one reachable host starts the row again. Each call moves the counter on, so this is no plain
  // getter. A check without a configuration has no results and counts as well.
  return pauses[std::min<size_t>(m_unreachable++, pauses.size() - 1)];
}

QCoro::Task<RemoteConfigCheckResult> ApiCheck::check(bool force) {
  const auto config = co_await whileWanted(m_exists, outcomeOf(configToCheck(force)));
  if (config.failure) co_return {.failure = toRemoteConfigException(config.failure).request.networkFailure};

  std::vector<SharedResult<EndpointProbeResult>> probes;
  const QList<QUrl> &hosts = (*config.value)->endpoints;
  const auto isFound = std::make_shared<bool>(false);
  // All probes are started before the first is waited for, so the check takes about as long as the
  // slowest, not the sum of them.
  for (const QUrl &host : hosts) probes.emplace_back(probeAmong(hosts, host, isFound));
  RemoteConfigCheckResult result;
  // Joined in the order of the hosts, whichever answers first.
  for (const auto &probe : probes) result.results.append(co_await probe.join());
  co_return result;
}

// Who pressed a button waits until each source had its time.
QCoro::Task<RemoteConfig> ApiCheck::configToCheck(bool force) {
  if (!force) co_return co_await m_config.latest();
  auto loading = withTimeLimit(m_config.load({.requireEndpoints = true, .forceRefresh = true}), 6s);
  const auto loaded = co_await whileWanted(m_exists, outcomeOf(std::move(loading)));
  if (loaded.value) co_return *loaded.value;
  // A forced load that fails or takes too long isn't reported; the hosts of the configuration in
  // use are probed instead.
  co_return co_await m_config.inUse();
}

// What is asked of the backend from now on begins with the quickest. Who didn't answer may only have a slow line.
QCoro::Task<EndpointProbeResult> ApiCheck::probeAmong(QList<QUrl> hosts, QUrl host, std::shared_ptr<bool> isFound) {
  const EndpointProbeResult result = co_await whileWanted(m_exists, probeEndpoint(host));
  // An unreachable host returns before the exchange and so leaves the flag for others. The first
  // reachable one finds false and goes on; later ones find true.
  if (!result.reachable || std::exchange(*isFound, true)) co_return result;
  m_registry.recordSuccess(host, hosts);
  // Some requests choose among those alone that are safe in transit.
  hosts.removeIf([](const QUrl &other) { return other.scheme() != "https"; });
  m_registry.recordSuccess(host, hosts);
  answered();
  co_return result;
}

QCoro::Task<EndpointProbeResult> ApiCheck::probeEndpoint(QUrl endpoint) {
  const RequestTrace trace("api_probe", endpoint, {{"operation_timeout_ms", limits.whole->count()}});
  trace.recordStart("api.probe.started");
  const HttpRequest request{.url = movedTo(endpoint, QUrl("/api/v1/guest/comm/config")),
                            .headers = {{"Accept", "application/json"}, {"Cache-Control", "no-cache"}},
                            .limits = limits};
  // Failures are kept as values, so that the latency and the closing event are recorded for them
  // too.
  const auto outcome = co_await outcomeOf(expectBackend(m_http, request));

  EndpointProbeResult result{.endpoint = endpoint, .reachable = !outcome.failure, .latency = trace.elapsed()};
  Json fields{{"reachable", result.reachable}};
  if (outcome.failure) {
    result.failure = classifyNetworkFailure(outcome.failure, trace.facts());
    fields.update(toLogFields(*result.failure));
  }
  trace.recordEnd("api.probe.completed", fields);
  co_return result;
}
