#pragma once

#include "clock.h"
#include "http_client.h"
#include "verified_remote_config.h"
#include "waiting.h"

struct ConfigLoadOptions {
  bool requireEndpoints = false;  // a configuration without hosts is a failure
  bool forceRefresh = false;      // no copy will do, neither ours nor one of a cache on the way
};

// Fetches the remote configuration from its sources, which are tried one after another and, if that takes long, beside
// each other: the first that gives a configuration of the operator's wins.
class ConfigFetch {
 public:
  // The client goes direct: the configuration must arrive while the core is broken.
  ConfigFetch(HttpClient &http, const Deployment::Backend &deployment, Clock now);

  // Makes up to three rounds. Before each request it asks whether that may begin; a no ends the fetch with
  // SupersededRequest. Throws ApiRemoteConfigException.
  QCoro::Task<RemoteConfig> run(ConfigLoadOptions options, Wanted mayBegin);

 private:
  QList<QUrl> orderedSources() const;

  HttpClient &m_http;
  Deployment::Backend m_deployment;
  Clock m_now;
  QList<QUrl> m_sources;
  QUrl m_lastSource;  // that answered
  std::chrono::system_clock::time_point m_lastSuccess;
  Existence m_exists;
};
