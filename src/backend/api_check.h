#pragma once

#include "endpoint_health.h"
#include "http_client.h"
#include "remote_config.h"
#include "shared_task.h"

// Whether one host of the backend answers.
struct EndpointProbeResult {
  QUrl endpoint;
  bool reachable = false;
  std::chrono::milliseconds latency{0};
  std::optional<NetworkFailure> failure;  // why not
};

struct RemoteConfigCheckResult {
  QList<EndpointProbeResult> results;     // one for each host, in the operator's order
  std::optional<NetworkFailure> failure;  // why there is none: no configuration can be had

  int reachableCount() const;
};

// Finds out which hosts of the backend answer, by the same way as requests to them. A recent result serves all who ask.
class ApiCheck {
 public:
  ApiCheck(HttpClient &http, RemoteConfigService &config, ApiEndpointRegistry &registry, ForegroundActionQueue &queue,
           Clock now = &std::chrono::system_clock::now);

  // The operator can be reached.
  std::function<void()> answered = [] {};

  // With force the remote configuration is loaded anew, too.
  QCoro::Task<RemoteConfigCheckResult> checkRemoteConfig(bool force, Wanted stillWanted = {});
  QCoro::Task<EndpointProbeResult> probeEndpoint(QUrl endpoint);

 private:
  QCoro::Task<RemoteConfigCheckResult> check(bool force);
  QCoro::Task<RemoteConfig> configToCheck(bool force);
  QCoro::Task<EndpointProbeResult> probeAmong(QList<QUrl> hosts, QUrl host, std::shared_ptr<bool> isFound);
  std::chrono::seconds lifetimeOf(const RemoteConfigCheckResult &result);

  HttpClient &m_http;
  RemoteConfigService &m_config;
  ApiEndpointRegistry &m_registry;
  ForegroundActionQueue &m_queue;
  int m_network = 0;      // that was checked last
  int m_unreachable = 0;  // results in a row without any host that answers
  Existence m_exists;
  SharedTask<RemoteConfigCheckResult> m_check;
};
