/*
 * Splits a Config into one provider for each section and joins them again. The constructor seeds
 * each provider from its field, and configProvider reads them all back into one Config. A new
 * setting must be added in both directions, or it is lost in one of them.
 */
#include "settings_state.h"

#include "records/settings.h"

SettingsState::SettingsState() : SettingsState(Config()) {}

SettingsState::SettingsState(const Config &config)
    : currentProfileIdProvider(config.currentProfileId),
      overrideDnsProvider(config.overrideDns),
      hotKeyActionsProvider(config.hotKeyActions),
      appSettingProvider(config.appSettingProps),
      davSettingProvider(config.davProps),
      networkSettingProvider(config.networkProps),
      vpnSettingProvider(config.vpnProps),
      themeSettingProvider(config.themeProps),
      proxiesStyleSettingProvider(config.proxiesStyleProps),
      windowSettingProvider(config.windowProps),
      patchClashConfigProvider(config.patchClashConfig),
      excludeSSIDsProvider(config.excludeSSIDs),
      configProvider([this] {
        // A field left out here would get its default in the joined Config, whatever its provider
        // holds. The names must keep the order in which Config declares them.
        return Config{.currentProfileId = currentProfileIdProvider.read(),
                      .overrideDns = overrideDnsProvider.read(),
                      .hotKeyActions = hotKeyActionsProvider.read(),
                      .appSettingProps = appSettingProvider.read(),
                      .davProps = davSettingProvider.read(),
                      .networkProps = networkSettingProvider.read(),
                      .vpnProps = vpnSettingProvider.read(),
                      .themeProps = themeSettingProvider.read(),
                      .proxiesStyleProps = proxiesStyleSettingProvider.read(),
                      .windowProps = windowSettingProvider.read(),
                      .patchClashConfig = patchClashConfigProvider.read(),
                      .excludeSSIDs = excludeSSIDsProvider.read()};
      }) {}

// Defined here because the header only declares the records, and destroying their providers needs
// the complete types.
SettingsState::~SettingsState() = default;
