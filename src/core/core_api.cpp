#include "core_api.h"

#include "failure_type.h"
#include "time_limit.h"

using namespace std::chrono;

constexpr int latencyTestTime = 8000;  // milliseconds that the core gives a node

namespace {

using Reply = std::optional<Json>;

// No answer, and an empty one, count as the fallback.
template <class T>
QCoro::Task<T> read(QCoro::Task<Reply> call, T fallback = {}) {
  const Reply reply = co_await call;
  co_return reply && !reply->is_null() ? fromJson<T>(*reply) : fallback;
}

QCoro::Task<Json> require(CoreMethod method, QCoro::Task<Reply> call, CoreCallTime time) {
  Reply reply = co_await call;
  if (!reply) throw TimedOut(time.inAll, QStringLiteral("Core method %1 timed out").arg(nameOf(method)));
  co_return std::move(*reply);
}

QCoro::Task<QString> readText(QCoro::Task<Json> answer) {
  const Json text = co_await answer;
  co_return text.is_null() ? QString() : jsonToText(text);
}

// A listener that can't start stands in the event log, whoever shows it.
template <class T>
QCoro::Task<T> reportListener(CoreMethod method, QCoro::Task<T> call) {
  try {
    co_return co_await call;
  } catch (const CoreMethodException &failure) {
    if (failure.code() == "listener_not_ready")
      diagEvent("core.listener.failed", {{"operation", method}, {"details", failure.details}});
    throw;
  }
}

QCoro::Task<> logFailure(CoreMethod method, QCoro::Task<Reply> call) {
  const auto ended = co_await outcomeOf(std::move(call));
  if (ended.failure)
    appLog(nameOf(method) + " failed: " + failureText(ended.failure), coreErrorLogLevel(ended.failure));
}

}  // namespace

QCoro::Task<CoreLifecycleResult> CoreApi::request(const char *operation, LifecycleTarget target) const {
  const auto begun = steady_clock::now();
  diagEvent("core.lifecycle.requested", {{"operation", operation}});
  const auto ended = co_await outcomeOf(m_host.request(target));
  const qint64 elapsed = duration_cast<milliseconds>(steady_clock::now() - begun).count();
  if (ended.failure)
    diagEvent("core.lifecycle.failed", lifecycleFailureFields(operation, elapsed, ended.failure));
  else
    diagEvent("core.lifecycle.completed", lifecycleResultFields(operation, elapsed, *ended.value));
  co_return ended.get();
}

QCoro::Task<CoreLifecycleResult> CoreApi::close() const {
  CoreRpcClient &client = m_client;
  const auto closed = co_await outcomeOf(request("close", LifecycleTarget::closed));
  client.close();
  co_return closed.get();
}

QCoro::Task<QString> CoreApi::text(CoreMethod method, Json arguments, CoreCallTime time) const {
  return readText(require(method, m_client.call(method, std::move(arguments), time), time));
}

void CoreApi::tell(CoreMethod method) const { logFailure(method, m_client.call(method)); }

QCoro::Task<bool> CoreApi::getIsInit() const { return read<bool>(m_client.call(CoreMethod::getIsInit)); }

QCoro::Task<bool> CoreApi::initCore(int version) const {
  return read<bool>(
      m_client.call(CoreMethod::initClash, {{"home-dir", m_paths.homeDirectoryPath()}, {"version", version}}));
}

QCoro::Task<qint64> CoreApi::getMemory() const { return read<qint64>(m_client.call(CoreMethod::getMemory)); }

QCoro::Task<> CoreApi::forceGc() const { co_await m_client.call(CoreMethod::forceGc); }

QCoro::Task<QString> CoreApi::setupConfig(CoreSelectionParams selection) const {
  return reportListener(CoreMethod::setupConfig,
                        text(CoreMethod::setupConfig, selection, CoreCallTime::exactly(m_limits.setup)));
}

QCoro::Task<QString> CoreApi::updateConfig(UpdateParams params) const {
  return reportListener(CoreMethod::updateConfig,
                        text(CoreMethod::updateConfig, params, CoreCallTime::exactly(m_limits.queued)));
}

QCoro::Task<QString> CoreApi::validateConfig(QString path, CoreCallTime time) const {
  return text(CoreMethod::validateConfig, path, time);
}

QCoro::Task<Json> CoreApi::getConfig(qint64 profileId) const {
  return readConfig(m_paths.profileConfigPath(profileId));
}

QCoro::Task<Json> CoreApi::readConfig(QString path) const {
  const CoreCallTime time{m_limits.readConfig};
  Json config = co_await require(CoreMethod::getConfig, m_client.call(CoreMethod::getConfig, path, time), time);
  if (!config.is_object()) throw FormatError("getConfig: an object is expected");
  Json rules = std::move(config["rule"]);
  config.erase("rule");
  config["rules"] = std::move(rules);
  co_return config;
}

QCoro::Task<QString> CoreApi::updateGeoData(GeoResource resource) const {
  return text(CoreMethod::updateGeoData, nameOf(resource));
}

QCoro::Task<QString> CoreApi::clearEffect(qint64 profileId) const {
  return read<QString>(m_client.call(CoreMethod::clearEffect, profileId));
}

// The entries are moved, since there may be thousands of them.
QCoro::Task<CoreProxiesResponse> CoreApi::getProxies() const {
  const auto time = CoreCallTime::exactly(m_limits.queued);
  Json reply = co_await require(CoreMethod::getProxies, m_client.call(CoreMethod::getProxies, {}, time), time);
  CoreProxiesResponse response;
  if (reply.is_null()) co_return response;
  for (auto &[name, entry] : reply.at("proxies").get_ref<Json::object_t &>())
    response.proxies.insert(QString::fromStdString(name), {std::move(entry)});
  readJson(reply.at("all"), response.all);
  co_return response;
}

QCoro::Task<QString> CoreApi::changeProxy(ProxyChangeRequest change) const {
  return text(CoreMethod::changeProxy, change, CoreCallTime::exactly(m_limits.queued));
}

QCoro::Task<Delay> CoreApi::asyncTestDelay(QString testUrl, QString proxyName) const {
  const Json arguments = {{"proxy-name", proxyName}, {"timeout", latencyTestTime}, {"test-url", testUrl}};
  const Reply reply = co_await m_client.call(CoreMethod::asyncTestDelay, arguments, CoreCallTime{m_limits.latencyTest});
  if (!reply || reply->is_null())
    throw CoreMethodException("delay_test_unavailable", "The Core did not return a delay-test result");
  co_return fromJson<Delay>(*reply);
}

QCoro::Task<QList<ExternalProvider>> CoreApi::getExternalProviders() const {
  return read<QList<ExternalProvider>>(
      m_client.call(CoreMethod::getExternalProviders, {}, CoreCallTime::exactly(m_limits.queued)));
}

QCoro::Task<std::optional<ExternalProvider>> CoreApi::getExternalProvider(QString name) const {
  return read<std::optional<ExternalProvider>>(m_client.call(CoreMethod::getExternalProvider, name));
}

QCoro::Task<bool> CoreApi::startListener() const {
  const auto time = CoreCallTime::exactly(m_limits.queued);
  return reportListener(CoreMethod::startListener, read<bool>(m_client.call(CoreMethod::startListener, {}, time)));
}

QCoro::Task<bool> CoreApi::stopListener() const {
  return read<bool>(m_client.call(CoreMethod::stopListener, {}, CoreCallTime::exactly(m_limits.queued)));
}

QCoro::Task<> CoreApi::closeConnections() const {
  co_await m_client.call(CoreMethod::closeConnections, {}, CoreCallTime::exactly(m_limits.queued));
}

QCoro::Task<> CoreApi::resetConnections() const {
  co_await m_client.call(CoreMethod::resetConnections, {}, CoreCallTime::exactly(m_limits.queued));
}

QCoro::Task<Traffic> CoreApi::getTraffic(bool onlyProxy) const {
  const auto time = CoreCallTime::exactly(m_limits.queued);
  co_return fromJson<Traffic>(
      co_await require(CoreMethod::getTraffic, m_client.call(CoreMethod::getTraffic, onlyProxy, time), time));
}

QCoro::Task<Traffic> CoreApi::getTotalTraffic(bool onlyProxy) const {
  return read<Traffic>(m_client.call(CoreMethod::getTotalTraffic, onlyProxy));
}
