#include "app_settings.h"

PlainFields ChainProxyConfig::fields() {
  static const auto list =
      plainFields(Field{"name", &ChainProxyConfig::name}.required(),
                  Field{"protocol", &ChainProxyConfig::protocol}.orDefaultIfUnknown(),
                  Field{"server", &ChainProxyConfig::server}.required(),
                  Field{"port", &ChainProxyConfig::port}.required(), Field{"username", &ChainProxyConfig::username},
                  Field{"password", &ChainProxyConfig::password}.secret().unwritten(),
                  Field{"passwordName", &ChainProxyConfig::passwordName}.noneUnwritten());
  return list;
}

PlainFields AppSettingProps::fields() {
  static const auto list = plainFields(
      Field{"locale", &AppSettingProps::locale},
      Field{"dashboardWidgets", &AppSettingProps::dashboardWidgets}.orDefault(),
      Field{"onlyStatisticsProxy", &AppSettingProps::onlyStatisticsProxy},
      Field{"autoLaunch", &AppSettingProps::autoLaunch}, Field{"silentLaunch", &AppSettingProps::silentLaunch},
      Field{"autoRun", &AppSettingProps::autoRun}, Field{"openLogs", &AppSettingProps::openLogs},
      Field{"closeConnections", &AppSettingProps::closeConnections}, Field{"testUrl", &AppSettingProps::testUrl},
      Field{"isAnimateToPage", &AppSettingProps::isAnimateToPage},
      Field{"autoCheckUpdate", &AppSettingProps::autoCheckUpdate}, Field{"showLabel", &AppSettingProps::showLabel},
      Field{"crashlyticsTip", &AppSettingProps::crashlyticsTip}, Field{"crashlytics", &AppSettingProps::crashlytics},
      Field{"minimizeOnExit", &AppSettingProps::minimizeOnExit}, Field{"hidden", &AppSettingProps::hidden},
      Field{"developerMode", &AppSettingProps::developerMode},
      Field{"campusNetworkEnabled", &AppSettingProps::campusNetworkEnabled},
      Field{"campusOperator", &AppSettingProps::campusOperator},
      Field{"campusHostsByOperator", &AppSettingProps::campusHostsByOperator},
      Field{"chainProxies", &AppSettingProps::chainProxies},
      Field{"activeChainProxyName", &AppSettingProps::activeChainProxyName},
      Field{"restoreStrategy", &AppSettingProps::restoreStrategy},
      Field{"showTrayTitle", &AppSettingProps::showTrayTitle},
      Field{"customUserAgent", &AppSettingProps::customUserAgent},
      Field{"skipGlobalModeConfirmation", &AppSettingProps::skipGlobalModeConfirmation});
  return list;
}

bool ChainProxyConfig::operator==(const ChainProxyConfig &) const = default;
bool AppSettingProps::operator==(const AppSettingProps &) const = default;
