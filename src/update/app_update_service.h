#pragma once

#include "update_manifest.h"
#include "waiting.h"

class HttpRequestService;
class RemoteConfigService;

enum class AppUpdateStatus { available, upToDate, unavailable };

struct AppUpdateCheckResult {
  AppUpdateStatus status = AppUpdateStatus::unavailable;
  std::optional<UpdatePackageInfo> package = {};  // if one is available
};

// There can't be any information: this build has no packages, or the operator publishes none.
struct UpdateServiceUnavailable : std::runtime_error {
  UpdateServiceUnavailable() : std::runtime_error("there is no information about updates") {}
};

// Asks the operator for the latest version. Each step stands in the event log.
class AppUpdateService {
 public:
  AppUpdateService(HttpRequestService &http, RemoteConfigService &config, const Deployment &deployment)
      : m_http(http), m_config(config), m_deployment(deployment), m_packageKey(currentUpdatePackageKey(deployment)) {}

  // A check that the user asked for passes by all caches.
  QCoro::Task<AppUpdateCheckResult> checkForUpdate(QString currentVersion, bool force, Wanted stillWanted);

 private:
  using Package = std::optional<UpdatePackageInfo>;
  struct Check {
    QString id;
    QString refreshToken;  // empty if a cache will do
    Wanted stillWanted;
  };

  QCoro::Task<QList<QUrl>> findSources(Check check);
  QCoro::Task<Package> fetchManifest(QList<QUrl> sources, Check check);
  QCoro::Task<Package> tryManifest(QUrl source, Check check, Json fields);

  HttpRequestService &m_http;
  RemoteConfigService &m_config;
  const Deployment m_deployment;
  const QString m_packageKey;
  Existence m_exists;
};
