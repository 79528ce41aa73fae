#include "core_inputs.h"

#include <QCoreApplication>

#include "app_log.h"
#include "app_state.h"
#include "app_version.h"
#include "bypass_routing.h"
#include "campus_hosts.h"
#include "core_document.h"
#include "dns_section.h"
#include "latency_test_urls.h"
#include "records/app_settings.h"
#include "records/network_settings.h"
#include "time_limit.h"
#include "worker.h"

using namespace std::chrono_literals;

static void tellBypass(const NetworkProps &network, Mode mode) {
  diagEvent("network.bypass.prepare",
            {{"enabled", network.bypassDomainRouting},
             {"mode", mode},
             {"domain_count", bypassDomainsToRules(network.bypassDomain).size()},
             {"dns_source", network.bypassDomainDns == systemResolver ? "system" : "custom"}});
}

QCoro::Task<GeneratedCoreConfig> runCoreConfigWorker(CoreConfigInputs inputs) {
  const auto shared = std::make_shared<CoreConfigInputs>(std::move(inputs));
  const auto generate = [shared] { return generateCoreConfig(std::move(*shared)); };
  const CoreConfigOutput output = co_await onWorker(generate);
  if (output.replacedTargetCount > 0)
    diagEvent("profile.rules.missing_target_replaced", {{"count", output.replacedTargetCount}});
  co_return output;
}

QString subscriptionUserAgent() {
  return "Tarsil/v" + shownVersion(QCoreApplication::applicationVersion()) + " clash-verge Platform/macos";
}

CoreInputs::CoreInputs(const AppState &state, const AppPaths &paths, const OverrideScripts &scripts,
                       QString defaultTestUrl, ReadProfile readProfileConfig)
    : m_state(state),
      m_paths(paths),
      m_scripts(scripts),
      m_defaultTestUrl(std::move(defaultTestUrl)),
      m_readProfileConfig(std::move(readProfileConfig)) {}

QCoro::Task<GeneratedCoreConfig> CoreInputs::prepareCoreConfigInputs(
    PatchClashConfig patch, SetupState setup, std::optional<OrderedMap<QString, QString>> selectedMap) const {
  if (!setup.profileId) co_return GeneratedCoreConfig();

  const AppSettingProps settings = m_state.appSettingProvider.read();
  patch.tun = effectiveTun(patch.tun);
  CoreConfigInputs inputs{
      .profilesDirectory = m_paths.profilesDirectoryPath(),
      .profileId = *setup.profileId,
      .patch = applyCampusNetworkOverride(patch, settings),
      .network = m_state.networkSettingProvider.read(),
      .forceAppDns = m_state.overrideDnsProvider.read() || isCampusNetworkActive(settings),
      .customProxyGroups = setup.proxyGroups,
      .customRules = setup.rules,
      .addedRules = setup.addedRules,
      .defaultUserAgent = subscriptionUserAgent(),
      .defaultTestUrl = m_defaultTestUrl,
      .chainProxy = settings.activeChainProxy(),
      .globalSelection = (selectedMap ? *selectedMap : m_state.selectedMapProvider.read()).value("GLOBAL"),
      .subscriptionHosts = subscriptionHosts()};
  inputs.profileConfig = co_await profileConfig(setup);
  tellBypass(inputs.network, inputs.patch.mode);
  co_return co_await runCoreConfigWorker(std::move(inputs));
}

QCoro::Task<Json> CoreInputs::profileConfig(SetupState setup) const {
  const OverrideScripts scripts = m_scripts;     // this object may be gone after a wait
  const auto config = std::make_shared<Json>();  // never copied: it may be large
  co_await withTimeLimit(readProfileConfig(*setup.profileId, config), 15s);
  if (!setup.script) co_return std::move(*config);
  const QString script = co_await scripts.readOverrideScript(*setup.script);
  if (script.isEmpty()) co_return std::move(*config);
  co_return co_await scripts.runOverrideScript(script, std::move(*config));
}

QCoro::Task<> CoreInputs::readProfileConfig(qint64 profileId, std::shared_ptr<Json> config) const {
  *config = co_await m_readProfileConfig(profileId);
}

QStringList CoreInputs::subscriptionHosts() const {
  QStringList hosts;
  for (const Profile &profile : m_state.profilesProvider.read()) hosts.append(webHost(profile.url));
  return hosts;  // chain_proxy leaves out what is empty or there twice
}
