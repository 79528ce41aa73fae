#include "anti_interference_controller.h"

#include "app_state.h"
#include "campus_hosts.h"
#include "connection.h"
#include "dialogs.h"
#include "failure_type.h"
#include "guarded_call.h"
#include "records/app_settings.h"
#include "remote_config.h"
#include "time_limit.h"
#include "toast_host.h"

using namespace std::chrono_literals;

namespace {

// What belongs to the mode. Whatever else is set meanwhile stays as it is.
auto campusSettings(auto &settings) {
  return std::tie(settings.campusNetworkEnabled, settings.campusOperator, settings.campusHostsByOperator);
}

}  // namespace

AntiInterferenceController::AntiInterferenceController(const Services &services, RemoteConfigService &config,
                                                       SetupActionController &connection)
    : m_state(services.state),
      m_dialogs(services.dialogs),
      m_toasts(services.toasts),
      m_config(config),
      m_connection(connection),
      m_page(services, PageLabel::resources,
             {.load = [this](Wanted wanted) { return refreshCampusNetworkConfig(wanted); }}) {
  connect(&m_state.appSettingProvider, &AnyProvider::changed, this, &AntiInterferenceController::changed);
}

bool AntiInterferenceController::isEnabled() const { return m_state.appSettingProvider.read().campusNetworkEnabled; }

int AntiInterferenceController::route() const {
  const AppSettingProps &settings = m_state.appSettingProvider.read();
  const CampusHosts &hosts = settings.campusHostsByOperator;
  return int(campusOperatorsWithHosts(hosts).indexOf(effectiveCampusOperator(settings.campusOperator, hosts))) + 1;
}

// The sources may be slow or silent on just those networks that the mode is for.
QCoro::Task<CampusNetworkConfig> AntiInterferenceController::fetchCampusNetworkConfig() {
  const auto loaded =
      co_await whileWanted(m_exists, outcomeOf(withTimeLimit(m_config.load({.forceRefresh = true}), 2s)));
  const RemoteConfig config = loaded.value ? *loaded.value : co_await m_config.inUse();
  co_return CampusNetworkConfig::fromJson(config->payload);
}

QCoro::Task<> AntiInterferenceController::refreshCampusNetworkConfig(Wanted wanted) {
  if (m_busy) co_return;
  const Wanted undisturbed = [wanted, latest = m_refreshes.begin()] { return wanted() && latest(); };
  const auto fetched = co_await whileWanted(undisturbed, outcomeOf(fetchCampusNetworkConfig()));
  const auto applied = co_await whileWanted(
      m_exists,
      outcomeOf(apply([&fetched](AppSettingProps &settings) { applyCampusNetworkConfig(settings, fetched.get()); })));
  if (applied.failure)
    appLog("refresh campus network config failed: " + failureText(applied.failure), LogLevel::warning);
}

void AntiInterferenceController::setAntiInterferenceMode(bool on) {
  if (!m_busy) detach(switchMode(on));
}

QCoro::Task<> AntiInterferenceController::switchMode(bool on) {
  m_refreshes.begin();  // one that is under way ends
  const auto switchOff = [](AppSettingProps &settings) { settings.campusNetworkEnabled = false; };
  tellEnd(co_await m_busy.during(m_exists, on ? switchOn() : apply(switchOff)),
          on ? "campusNetworkEnabled" : "campusNetworkDisabled");
}

QCoro::Task<> AntiInterferenceController::switchOn() {
  const CampusNetworkConfig config = co_await whileWanted(m_exists, fetchCampusNetworkConfig());
  const auto change = [&config](AppSettingProps &settings) {
    applyCampusNetworkConfig(settings, config);
    settings.campusNetworkEnabled = !settings.campusOperator.isEmpty();
  };
  co_await whileWanted(m_exists, apply(change));
  if (!isEnabled()) throw std::runtime_error("there is no entry route");
}

void AntiInterferenceController::chooseCampusEntryRoute() {
  if (!m_busy) detach(askForRoute());
}

QCoro::Task<> AntiInterferenceController::askForRoute() {
  const QStringList operators = campusOperatorsWithHosts(m_state.appSettingProvider.read().campusHostsByOperator);
  if (operators.isEmpty()) co_return m_toasts.show(qtTrId("campusNetworkApplyFailed"));
  QStringList names;
  for (qsizetype i = 1; i <= operators.size(); ++i) names.append(qtTrId("campusNetworkLineNumber").arg(i));
  const int present = route() - 1;
  const auto choice = co_await whileWanted(m_exists, m_dialogs.pick(qtTrId("campusNetworkLine"), names, present));
  if (!choice || choice == present || m_busy) co_return;

  m_refreshes.begin();
  const auto change = [name = operators[*choice]](AppSettingProps &settings) {
    settings.campusOperator = effectiveCampusOperator(name, settings.campusHostsByOperator);
  };
  const bool wasEnabled = isEnabled();
  const auto done = co_await m_busy.during(m_exists, apply(change));
  if (wasEnabled) tellEnd(done, "campusNetworkEnabled");
}

// Lets the core have the change, if it concerns the core. One that it refuses is taken back.
QCoro::Task<> AntiInterferenceController::apply(std::function<void(AppSettingProps &)> change) {
  const AppSettingProps former = m_state.appSettingProvider.read();
  const bool wasConnected = m_state.isStartProvider.read();
  m_state.appSettingProvider.update(change);
  const AppSettingProps present = m_state.appSettingProvider.read();
  if (applyCampusNetworkOverride({}, present) == applyCampusNetworkOverride({}, former)) co_return;

  const auto applied = co_await whileWanted(m_exists, outcomeOf(m_connection.bringCoreInStep()));
  if (!applied.failure) co_return;
  m_state.appSettingProvider.update([&](AppSettingProps &settings) {
    if (campusSettings(settings) == campusSettings(present)) campusSettings(settings) = campusSettings(former);
  });
  co_await whileWanted(m_exists, outcomeOf(m_connection.bringCoreInStep(wasConnected)));
  applied.get();
}

void AntiInterferenceController::tellEnd(const Outcome<> &done, const char *success) {
  if (!done.failure) return m_toasts.show(qtTrId(success));
  reportFailure(m_toasts, qtTrId("campusNetworkMode"), done.failure, qtTrId("campusNetworkApplyFailed"));
}
