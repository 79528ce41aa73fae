#pragma once

#include <QTimer>

#include "config_fetch.h"
#include "shared_result.h"

// One round over the sources of the remote configuration. The next one starts when the last failed or hasn't answered
// for a while; the first good answer wins. The end of the race ends all its requests.
class ConfigRace : public QObject {
 public:
  ConfigRace(HttpClient &http, const Deployment::Backend &deployment, const QList<QUrl> &sources,
             const ConfigLoadOptions &options, const Wanted &mayBegin);

  // The configuration, or the failure that says most.
  QCoro::Task<RemoteConfig> result() const { return m_result.join(); }

 private:
  void startNext();
  QCoro::Task<> attempt(QUrl source);
  void takeFailure(const ApiRemoteConfigException &failure);

  HttpClient &m_http;
  Deployment::Backend m_deployment;
  QList<QUrl> m_waiting;
  ConfigLoadOptions m_options;
  Wanted m_mayBegin;
  int m_running = 0;
  QTimer m_patience;
  std::optional<ApiRemoteConfigException> m_failure;
  SharedResult<RemoteConfig> m_result;
  Existence m_runs;
};
