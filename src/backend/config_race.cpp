#include "config_race.h"

#include <QUrlQuery>

#include "request_trace.h"
#include "worker.h"

using namespace std::chrono_literals;

constexpr auto patience = 300ms;
constexpr HttpLimits limits{.connect = 5s, .send = 5s, .receive = 5s, .whole = 10s};

// Another address and two headers keep caches on the way from answering.
static HttpRequest pastCaches(HttpRequest request) {
  static int refreshes = 0;
  const auto now = std::chrono::system_clock::now().time_since_epoch();
  QUrlQuery query(request.url);
  query.addQueryItem(
      "_tarsil_refresh",
      QStringLiteral("%1-%2").arg(std::chrono::floor<std::chrono::microseconds>(now).count()).arg(++refreshes));
  request.url.setQuery(query);
  request.headers = {{"Cache-Control", "no-cache, no-store, max-age=0"}, {"Pragma", "no-cache"}};
  return request;
}

static QCoro::Task<RemoteConfig> fetch(HttpClient &http, HttpRequest request, Deployment::Backend keys,
                                       bool requireEndpoints, QUrl source) {
  const HttpResponse answer = expectSuccess(co_await http.send(request));
  if (answer.body.isEmpty()) throw FormatError("Empty remote config");
  const auto open = [=] { return openVerified(answer.body, keys, requireEndpoints, source); };
  co_return co_await onWorker(open);
}

ConfigRace::ConfigRace(HttpClient &http, const Deployment::Backend &deployment, const QList<QUrl> &sources,
                       const ConfigLoadOptions &options, const Wanted &mayBegin)
    : m_http(http), m_deployment(deployment), m_waiting(sources), m_options(options), m_mayBegin(mayBegin) {
  m_patience.setSingleShot(true);
  m_patience.callOnTimeout(this, &ConfigRace::startNext);
  startNext();
}

void ConfigRace::startNext() {
  m_patience.stop();
  if (m_waiting.isEmpty()) return;
  if (!m_mayBegin()) return m_result.fail(SupersededRequest());
  ++m_running;
  const QUrl source = m_waiting.takeFirst();
  if (!m_waiting.isEmpty()) m_patience.start(patience);
  detach(attempt(source));
}

QCoro::Task<> ConfigRace::attempt(QUrl source) {
  const Wanted runs = m_runs;
  const auto place = m_deployment.configSources.indexOf(source.toString(QUrl::FullyEncoded));
  const RequestTrace trace("remote_config", source,
                           {{"source_index", place + 1},
                            {"source_count", m_deployment.configSources.size()},
                            {"force_refresh", m_options.forceRefresh},
                            {"transport", "direct_http"},
                            {"connect_timeout_ms", limits.connect.count()},
                            {"receive_timeout_ms", limits.receive.count()}});
  trace.recordStart("api.config.attempt.started");
  HttpRequest request{.url = source, .limits = limits, .followsRedirects = true, .owner = this};
  if (m_options.forceRefresh) request = pastCaches(request);

  const auto outcome = co_await outcomeOf(fetch(m_http, request, m_deployment, m_options.requireEndpoints, source));
  if (!runs()) {
    trace.recordEnd("api.config.attempt.cancelled", {{"reason", outcome.value ? "source_discarded" : "cancelled"}});
  } else if (outcome.value) {
    trace.recordEnd("api.config.attempt.succeeded", {{"candidate_count", (*outcome.value)->endpoints.size()}});
    m_result.succeed(*outcome.value);
  } else {
    const auto failure = toRemoteConfigException(outcome.failure, trace.facts());
    trace.recordEnd("api.config.attempt.failed", toLogFields(*failure.request.networkFailure));
    takeFailure(failure);
  }
}

void ConfigRace::takeFailure(const ApiRemoteConfigException &failure) {
  --m_running;
  if (!m_failure || isMoreSevere(failure, *m_failure)) m_failure = failure;
  if (!m_waiting.isEmpty()) return startNext();
  if (m_running == 0) m_result.fail(*m_failure);
}
