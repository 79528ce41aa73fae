#pragma once

#include "app_paths.h"
#include "core_process_host.h"
#include "records/connections.h"
#include "records/core_settings.h"
#include "records/groups.h"
#include "rpc_client.h"

struct CoreApiLimits {
  std::chrono::milliseconds setup = std::chrono::seconds(15);
  std::chrono::milliseconds readConfig = std::chrono::seconds(10);
  std::chrono::milliseconds latencyTest = std::chrono::seconds(30);
  std::chrono::milliseconds queued = std::chrono::seconds(15);  // calls that a queue waits for
};

// All that the program asks of the core. A call throws CoreMethodException when the core refuses or the link to it
// ends, and FormatError when the answer makes no sense. Where it matters whether the core has done it, a missing answer
// is a TimedOut; elsewhere it counts as no, none or nothing.
class CoreApi {
 public:
  CoreApi(CoreProcessHost &host, CoreRpcClient &client, const AppPaths &paths, CoreApiLimits limits = {})
      : m_host(host), m_client(client), m_paths(paths), m_limits(limits) {}

  // The process. These throw DesktopCoreFailure.
  QCoro::Task<CoreLifecycleResult> start() const { return request("start", LifecycleTarget::running); }
  QCoro::Task<CoreLifecycleResult> restart() const { return request("restart", LifecycleTarget::restarted); }
  QCoro::Task<CoreLifecycleResult> stop() const { return request("stop", LifecycleTarget::stopped); }
  QCoro::Task<CoreLifecycleResult> close() const;  // for good
  void giveUp(const QString &code, const QString &reason) const { m_host.giveUp(code, reason); }
  bool isRunning() const { return m_host.session().has_value(); }

  QCoro::Task<bool> getIsInit() const;
  QCoro::Task<bool> initCore(int version) const;
  QCoro::Task<qint64> getMemory() const;
  QCoro::Task<> forceGc() const;

  // Configuration. The texts are empty when the core accepts, else they say why not.
  QCoro::Task<QString> setupConfig(CoreSelectionParams selection) const;
  QCoro::Task<QString> updateConfig(UpdateParams params) const;
  QCoro::Task<QString> validateConfig(QString path, CoreCallTime time = {}) const;
  QCoro::Task<Json> getConfig(qint64 profileId) const;
  QCoro::Task<Json> readConfig(QString path) const;
  QCoro::Task<QString> updateGeoData(GeoResource resource) const;
  QCoro::Task<QString> clearEffect(qint64 profileId) const;

  // Nodes
  QCoro::Task<CoreProxiesResponse> getProxies() const;
  QCoro::Task<QString> changeProxy(ProxyChangeRequest change) const;
  QCoro::Task<Delay> asyncTestDelay(QString testUrl, QString proxyName) const;
  QCoro::Task<QList<ExternalProvider>> getExternalProviders() const;
  QCoro::Task<std::optional<ExternalProvider>> getExternalProvider(QString name) const;

  // Connections
  QCoro::Task<bool> startListener() const;
  QCoro::Task<bool> stopListener() const;
  QCoro::Task<> closeConnections() const;
  QCoro::Task<> resetConnections() const;
  QCoro::Task<Traffic> getTraffic(bool onlyProxy) const;
  QCoro::Task<Traffic> getTotalTraffic(bool onlyProxy) const;

  // These aren't waited for.
  void resetTraffic() const { tell(CoreMethod::resetTraffic); }
  void startLog() const { tell(CoreMethod::startLog); }
  void stopLog() const { tell(CoreMethod::stopLog); }

 private:
  QCoro::Task<CoreLifecycleResult> request(const char *operation, LifecycleTarget target) const;
  QCoro::Task<QString> text(CoreMethod method, Json arguments, CoreCallTime time = {}) const;
  void tell(CoreMethod method) const;

  CoreProcessHost &m_host;
  CoreRpcClient &m_client;
  AppPaths m_paths;
  CoreApiLimits m_limits;
};
