#include "setting_switches.h"

#include "records/app_settings.h"
#include "records/network_settings.h"
#include "settings_state.h"

SettingSwitches::SettingSwitches(SettingsState &settings)
    : m_autoRun(new SettingSwitch(this, settings.appSettingProvider, &AppSettingProps::autoRun)),
      m_allowLan(new SettingSwitch(this, settings.patchClashConfigProvider, &PatchClashConfig::allowLan)),
      m_systemProxy(new SettingSwitch(this, settings.networkSettingProvider, &NetworkProps::systemProxy)),
      m_bypassDomainRouting(
          new SettingSwitch(this, settings.networkSettingProvider, &NetworkProps::bypassDomainRouting)),
      m_closeConnections(new SettingSwitch(this, settings.appSettingProvider, &AppSettingProps::closeConnections)),
      m_autoSetSystemDns(new SettingSwitch(this, settings.networkSettingProvider, &NetworkProps::autoSetSystemDns)),
      m_openLogs(new SettingSwitch(this, settings.appSettingProvider, &AppSettingProps::openLogs)),
      m_coreIpv6(new SettingSwitch(this, settings.patchClashConfigProvider, &PatchClashConfig::ipv6)),
      m_dnsIpv6(new SettingSwitch(
          this, settings.patchClashConfigProvider, [](auto &config) -> auto & { return config.dns.ipv6; })),
      m_overrideDns(new SettingSwitch(this, settings.overrideDnsProvider, std::identity())) {}
