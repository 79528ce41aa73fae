#include "proxy_settings_controller.h"

#include "app_state.h"
#include "bypass_routing.h"
#include "dns_section.h"
#include "list_editor.h"
#include "port_probe.h"
#include "records/network_settings.h"
#include "services.h"
#include "settings_defaults.h"
#include "toast_host.h"

ProxySettingsController::ProxySettingsController(const Services &services, ViewRequests &pages)
    : m_state(services.state), m_dialogs(services.dialogs), m_toasts(services.toasts), m_pages(pages) {
  connect(&m_state.patchClashConfigProvider, &AnyProvider::changed, this, &ProxySettingsController::changed);
  connect(&m_state.networkSettingProvider, &AnyProvider::changed, this, &ProxySettingsController::changed);
  m_state.networkSettingProvider.listen(&NetworkProps::bypassDomainRouting, this, [this](bool, bool enabled) {
    diagEvent("system_proxy.bypass_routing.saved",
              {{"enabled", enabled}, {"mode", m_state.patchClashConfigProvider.read().mode}});
  });
}

QString ProxySettingsController::mixedPort() const {
  return QString::number(m_state.patchClashConfigProvider.read().mixedPort);
}

QString ProxySettingsController::intranetDnsServer() const {
  const QString server = m_state.networkSettingProvider.read().bypassDomainDns;
  return server == systemResolver ? QString() : server;
}

QString ProxySettingsController::stackMode() const { return nameOf(m_state.patchClashConfigProvider.read().tun.stack); }

QCoro::Task<> ProxySettingsController::askForMixedPort() {
  const QString name = qtTrId("mixedPort");
  const auto errorOf = [name](const QString &text) {
    const int port = text.toInt();
    return port >= 1024 && port <= 49151 ? QString() : qtTrId("portTip").arg(name);
  };
  const auto answer =
      co_await whileWanted(m_exists, m_dialogs.askText({.title = name,
                                                        .value = mixedPort(),
                                                        .defaultValue = QString::number(defaultMixedPort),
                                                        .check = errorOf,
                                                        .maximumLength = 5,
                                                        .digitsOnly = true}));
  if (!answer) co_return;
  const int port = answer->toInt();
  if (port == m_state.patchClashConfigProvider.read().mixedPort) co_return;
  // The core couldn't listen there, and the connection would end.
  if (co_await whileWanted(m_exists, isLocalPortReachable(port)))
    co_return m_toasts.show(qtTrId("desktopProxyAddressInUse"));
  m_state.patchClashConfigProvider.update([port](PatchClashConfig &config) { config.mixedPort = port; });
}

void ProxySettingsController::editBypassDomains() {
  const auto errorOf = [](const QString &entry) {
    return entry.isEmpty() || isValidBypassDomain(entry) ? QString() : qtTrId("bypassDomainInvalid");
  };
  const auto store = [this](const QStringList &domains) {
    const qsizetype formerCount = m_state.networkSettingProvider.read().bypassDomain.size();
    m_state.networkSettingProvider.update([&](NetworkProps &network) { network.bypassDomain = domains; });
    diagEvent("system_proxy.bypass_domains.saved", {{"previous_count", formerCount}, {"count", domains.size()}});
  };
  editList(m_pages, m_dialogs,
           {.title = "bypassDomain",
            .items = m_state.networkSettingProvider.read().bypassDomain,
            .maximumLength = 512,
            .check = errorOf,
            .store = store});
}

QCoro::Task<> ProxySettingsController::askForIntranetDnsServer() {
  const auto errorOf = [](const QString &text) {
    return isValidBypassDnsServer(text) ? QString() : qtTrId("bypassDomainDnsInvalid");
  };
  const QString former = m_state.networkSettingProvider.read().bypassDomainDns;
  const auto answer = co_await whileWanted(
      m_exists,
      m_dialogs.askText(
          {.title = qtTrId("bypassDomainDns"), .value = former, .defaultValue = systemResolver, .check = errorOf}));
  if (!answer) co_return;
  const QString server = answer->trimmed().isEmpty() ? QString(systemResolver) : answer->trimmed();
  if (server == former) co_return;
  m_state.networkSettingProvider.update([&](NetworkProps &network) { network.bypassDomainDns = server; });
  diagEvent("system_proxy.bypass_dns.saved", {{"source", server == systemResolver ? "system" : "custom"}});
}

QCoro::Task<> ProxySettingsController::askForStackMode() {
  const auto stacks = valuesOf<TunStack>();
  QStringList names;
  for (const TunStack stack : stacks) names.append(nameOf(stack));
  const int present = int(stacks.indexOf(m_state.patchClashConfigProvider.read().tun.stack));
  const auto choice = co_await whileWanted(m_exists, m_dialogs.pick(qtTrId("stackMode"), names, present));
  if (!choice) co_return;
  m_state.patchClashConfigProvider.update([&](PatchClashConfig &config) { config.tun.stack = stacks[*choice]; });
}
