#pragma once

#include "provider.h"
#include "records/core_settings.h"

struct AppSettingProps;
struct Config;
struct DAVProps;
struct HotKeyAction;
struct NetworkProps;
struct ProxiesStyleProps;
struct ThemeProps;
struct VpnProps;
struct WindowProps;

// The settings, section by section. Whoever changes one only sets it here: ConfigSaver writes it down soon after. Who
// reads one includes its record, such as "records/app_settings.h".
struct SettingsState {
  SettingsState();  // nothing is stored yet
  explicit SettingsState(const Config &config);
  ~SettingsState();

  Provider<std::optional<qint64>> currentProfileIdProvider;
  Provider<bool> overrideDnsProvider;
  Provider<QList<HotKeyAction>> hotKeyActionsProvider;
  Provider<AppSettingProps> appSettingProvider;
  Provider<std::optional<DAVProps>> davSettingProvider;
  Provider<NetworkProps> networkSettingProvider;
  Provider<VpnProps> vpnSettingProvider;
  Provider<ThemeProps> themeSettingProvider;
  Provider<ProxiesStyleProps> proxiesStyleSettingProvider;
  Provider<WindowProps> windowSettingProvider;
  Provider<PatchClashConfig> patchClashConfigProvider;
  Provider<QStringList> excludeSSIDsProvider;

  Computed<Config> configProvider;  // all of them
};
