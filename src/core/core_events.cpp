#include "core_events.h"

#include "app_state.h"
#include "records/app_settings.h"

#include "failure_type.h"
#include "latency_table.h"

using namespace std::chrono_literals;

namespace {

struct GeoUpdate {
  QString type;
  bool updating = false;
  bool skipped = false;
  QString error;
  static PlainFields fields();
};

PlainFields GeoUpdate::fields() {
  static const auto list =
      plainFields(Field{"type", &GeoUpdate::type}.required(), Field{"updating", &GeoUpdate::updating}.required(),
                  Field{"skipped", &GeoUpdate::skipped}, Field{"error", &GeoUpdate::error});
  return list;
}

// Errors that the core logs for a node that didn't answer its latency test; they are no news to the user.
bool isLatencyTestNoise(const QString &payload) {
  const auto holdsOne = [text = payload.toLower()](const QStringList &parts) {
    return std::any_of(parts.begin(), parts.end(), [&](const QString &part) { return text.contains(part); });
  };
  return holdsOne({"failed to get the second response"}) ||
         (holdsOne({"generate_204", "generate204"}) &&
          holdsOne({"context deadline exceeded", "context canceled", "context cancelled"}));
}

}  // namespace

CoreEvents::CoreEvents(AppState &state, const CoreApi &api, CoreGroups &groups, const CoreSurroundings &surroundings)
    : m_state(state), m_api(api), m_groups(groups), m_surroundings(surroundings) {
  // A core that was started anew knows nothing of the setting.
  state.coreStatusProvider.listen(this, [this](auto, auto) { switchLog(); });
  state.appSettingProvider.listen(&AppSettingProps::openLogs, this, [this](auto, auto) { switchLog(); });
}

void CoreEvents::take(const CoreEvent &event) {
  try {
    dispatch(event);
  } catch (const std::exception &failure) {
    appLog("Unable to dispatch Core event " + nameOf(event.type) + ": " + failure.what(), LogLevel::error);
  }
}

void CoreEvents::dispatch(const CoreEvent &event) {
  switch (event.type) {
    case CoreEventType::log:
      return takeLog(fromJson<Log>(event.data));
    case CoreEventType::delay:
      recordProxyDelay(m_state.delayDataSourceProvider, fromJson<Delay>(event.data));
      return updateGroupsSoon("updateDelay");
    case CoreEventType::request:
      return m_state.requestsProvider.update(
          [connection = fromJson<TrackerInfo>(event.data)](auto &connections) { connections.add(connection); });
    case CoreEventType::loaded:
      detach(reloadProvider(jsonToText(event.data)));
      return updateGroupsSoon("loadedProvider");
    case CoreEventType::crash:
      return takeCrash(jsonToText(event.data));
    case CoreEventType::geoUpdate:
      return takeGeoUpdate(event.data);
  }
}

void CoreEvents::switchLog() {
  if (m_state.coreStatusProvider.read() != CoreStatus::connected) return;
  if (m_state.appSettingProvider.read().openLogs)
    m_api.startLog();
  else
    m_api.stopLog();
}

void CoreEvents::takeLog(Log entry) {
  entry.dateTime = Log::now({}).dateTime;
  m_state.logsProvider.update([&](auto &lines) { lines.add(entry); });
  if (entry.logLevel == LogLevel::error && !isLatencyTestNoise(entry.payload))
    m_surroundings.showLogLine(entry.payload);
}

void CoreEvents::takeCrash(const QString &message) {
  const CoreStatus status = m_state.coreStatusProvider.read();
  diagEvent("core.crashed", {{"message", message}, {"status", status}});
  if (status != CoreStatus::connected) return;
  m_state.coreStatusProvider.set(CoreStatus::disconnected);
  m_surroundings.tellUser(qtTrId("networkDiagnosticCoreNotRunning"));
}

void CoreEvents::takeGeoUpdate(const Json &data) {
  const auto update = fromJson<GeoUpdate>(data);
  const QString resource = nameOf(enumFromText<GeoResource>(update.type.toLower()));
  m_state.isUpdatingProvider("geo_resource_" + resource)->set(update.updating);
  if (update.updating)
    m_surroundings.showToast(qtTrId("geoUpdating").arg(resource));
  else if (!update.error.isEmpty())
    m_surroundings.showToast(update.error);
  else
    m_surroundings.showToast(qtTrId(update.skipped ? "geoSkipped" : "geoUpdated").arg(resource));
}

QCoro::Task<> CoreEvents::reloadProvider(QString name) {
  const auto loaded = co_await whileWanted(m_exists, m_api.getExternalProvider(name));
  if (!loaded) co_return;
  m_state.providersProvider.update([&](QList<ExternalProvider> &providers) {
    for (ExternalProvider &provider : providers)
      if (provider.name == loaded->name) provider = *loaded;
  });
}

void CoreEvents::updateGroupsSoon(const QString &reason) {
  m_later.call(
      reason, [this] { m_groups.scheduleGroupsUpdate(); }, 5s);
}
