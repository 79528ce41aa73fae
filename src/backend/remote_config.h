#pragma once

#include "config_cache.h"
#include "config_fetch.h"
#include "foreground_action_queue.h"

// What the operator publishes for all programs: where his backend lives, and settings of several features. Loads are
// shared by all who ask, and while no source answers a copy serves.
class RemoteConfigService : public QObject {
 public:
  RemoteConfigService(HttpClient &direct, Preferences &preferences, ForegroundActionQueue &queue,
                      const Deployment::Backend &deployment, const QString &emergencyFile,
                      Clock now = &std::chrono::system_clock::now);

  // The configuration as the operator has it now. Throws ApiRemoteConfigException.
  QCoro::Task<RemoteConfig> load(ConfigLoadOptions options = {});

  // The configuration with which the program works now, at the latest after two seconds: a recent one, a stored one or
  // the one that ships. It always lists hosts. Throws ApiRemoteConfigException only if none of them does.
  QCoro::Task<RemoteConfig> inUse();

  // The operator's latest if it comes within two seconds, else the one in use. For what fails with an old one.
  QCoro::Task<RemoteConfig> latest();

  // Loads in the background, now or when the program comes to the front again.
  void refreshWhenAllowed(bool requireEndpoints = true);

  // Null if nothing was loaded yet.
  const RemoteConfig &current() const { return m_current; }

 private:
  struct Load;
  using Time = std::chrono::system_clock::time_point;

  std::shared_ptr<Load> start(const ConfigLoadOptions &options);
  QCoro::Task<> run(std::shared_ptr<Load> load);
  void finish(Load &load, const Outcome<RemoteConfig> &outcome);
  void apply(const RemoteConfig &config);
  void rest(const ApiRemoteConfigException &failure);

  bool isFresh() const;
  bool mustWait(const ConfigLoadOptions &options) const;
  void throwRecentFailure() const;
  QCoro::Task<> refresh(bool requireEndpoints);

  ForegroundActionQueue &m_queue;
  Clock m_now;
  ConfigFetch m_fetch;
  ConfigCache m_cache;

  RemoteConfig m_current;
  std::optional<Time> m_loadedAt;  // none for a copy
  int m_latestLoad = 0;
  std::shared_ptr<Load> m_normalLoad;
  std::shared_ptr<Load> m_forcedLoad;
  bool m_deferredRequireEndpoints = false;

  struct Rest {
    ApiRemoteConfigException failure;
    Time from;
    Time until;
    Json fieldsAt(Time now) const;  // of an event
  };
  std::optional<Rest> m_rest;
  int m_failures = 0;

  Existence m_exists;
};
