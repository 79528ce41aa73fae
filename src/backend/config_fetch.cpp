#include "config_fetch.h"

#include <QCoroTimer>

#include "config_race.h"
#include "endpoint.h"

using namespace std::chrono_literals;

constexpr auto preferredFor = 1h;

ConfigFetch::ConfigFetch(HttpClient &http, const Deployment::Backend &deployment, Clock now)
    : m_http(http), m_deployment(deployment), m_now(std::move(now)) {
  for (const QString &text : deployment.configSources)
    if (const auto source = parseEndpointAddress(text); source && !m_sources.contains(*source))
      m_sources.append(*source);
}

QCoro::Task<RemoteConfig> ConfigFetch::run(ConfigLoadOptions options, Wanted mayBegin) {
  std::optional<ApiRemoteConfigException> failure;
  if (m_sources.isEmpty())
    throw toRemoteConfigException(
        std::make_exception_ptr(ApiRemoteConfigException(ApiRemoteConfigFailure::configuration)));
  for (const auto pause : {0ms, 250ms, 750ms}) {
    if (pause > 0ms) co_await whileWanted(m_exists, QCoro::sleepFor(pause));
    const ConfigRace race(m_http, m_deployment, orderedSources(), options, mayBegin);
    try {
      const RemoteConfig config = co_await whileWanted(m_exists, race.result());
      m_lastSource = config->source;
      m_lastSuccess = m_now();
      co_return config;
    } catch (const ApiRemoteConfigException &latest) {
      if (!failure || isMoreSevere(latest, *failure)) failure = latest;
    }
  }
  throw *failure;
}

QList<QUrl> ConfigFetch::orderedSources() const {
  const auto age = m_now() - m_lastSuccess;
  const bool isRecent = age >= 0s && age < preferredFor;
  return isRecent ? orderWithPreferred(m_sources, m_lastSource) : m_sources;
}
