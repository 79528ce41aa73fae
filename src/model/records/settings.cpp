#include "settings.h"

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

PlainFields NetworkProps::fields() {
  static const auto list = plainFields(
      Field{"systemProxy", &NetworkProps::systemProxy}, Field{"bypassDomain", &NetworkProps::bypassDomain},
      Field{"bypassDomainRouting", &NetworkProps::bypassDomainRouting},
      Field{"bypassDomainDns", &NetworkProps::bypassDomainDns}, Field{"routeMode", &NetworkProps::routeMode},
      Field{"autoSetSystemDns", &NetworkProps::autoSetSystemDns},
      Field{"appendSystemDns", &NetworkProps::appendSystemDns});
  return list;
}

PlainFields AccessControlProps::fields() {
  static const auto list = plainFields(
      Field{"enable", &AccessControlProps::enable}, Field{"mode", &AccessControlProps::mode},
      Field{"acceptList", &AccessControlProps::acceptList}, Field{"rejectList", &AccessControlProps::rejectList},
      Field{"sort", &AccessControlProps::sort}, Field{"isFilterSystemApp", &AccessControlProps::isFilterSystemApp},
      Field{"isFilterNonInternetApp", &AccessControlProps::isFilterNonInternetApp},
      Field{"isFilterNonLaunchableApp", &AccessControlProps::isFilterNonLaunchableApp});
  return list;
}

PlainFields VpnProps::fields() {
  static const auto list = plainFields(Field{"enable", &VpnProps::enable}, Field{"systemProxy", &VpnProps::systemProxy},
                                       Field{"ipv6", &VpnProps::ipv6}, Field{"allowBypass", &VpnProps::allowBypass},
                                       Field{"dnsHijacking", &VpnProps::dnsHijacking},
                                       Field{"accessControlProps", &VpnProps::accessControlProps});
  return list;
}

PlainFields TextScale::fields() {
  static const auto list = plainFields(Field{"enable", &TextScale::enable}, Field{"scale", &TextScale::scale});
  return list;
}

PlainFields ThemeProps::fields() {
  static const auto list =
      plainFields(Field{"primaryColor", &ThemeProps::primaryColor}.noneIfAbsent(),
                  Field{"primaryColors", &ThemeProps::primaryColors}, Field{"themeMode", &ThemeProps::themeMode},
                  Field{"schemeVariant", &ThemeProps::schemeVariant}, Field{"pureBlack", &ThemeProps::pureBlack},
                  Field{"textScale", &ThemeProps::textScale});
  return list;
}

PlainFields ProxiesStyleProps::fields() {
  static const auto list =
      plainFields(Field{"type", &ProxiesStyleProps::type}, Field{"sortType", &ProxiesStyleProps::sortType},
                  Field{"layout", &ProxiesStyleProps::layout}, Field{"iconStyle", &ProxiesStyleProps::iconStyle},
                  Field{"cardType", &ProxiesStyleProps::cardType});
  return list;
}

PlainFields WindowProps::fields() {
  static const auto list = plainFields(Field{"width", &WindowProps::width}, Field{"height", &WindowProps::height},
                                       Field{"top", &WindowProps::top}, Field{"left", &WindowProps::left});
  return list;
}

PlainFields DAVProps::fields() {
  static const auto list =
      plainFields(Field{"uri", &DAVProps::uri}.required(), Field{"user", &DAVProps::user}.required(),
                  Field{"password", &DAVProps::password}.secret(), Field{"fileName", &DAVProps::fileName});
  return list;
}

PlainFields HotKeyAction::fields() {
  static const auto list = plainFields(Field{"action", &HotKeyAction::action}.required(),
                                       Field{"key", &HotKeyAction::key}, Field{"modifiers", &HotKeyAction::modifiers});
  return list;
}

PlainFields Config::fields() {
  static const auto list = plainFields(
      Field{"currentProfileId", &Config::currentProfileId}.id(), Field{"overrideDns", &Config::overrideDns},
      Field{"hotKeyActions", &Config::hotKeyActions}, Field{"appSettingProps", &Config::appSettingProps}.orDefault(),
      Field{"davProps", &Config::davProps}, Field{"networkProps", &Config::networkProps},
      Field{"vpnProps", &Config::vpnProps}, Field{"themeProps", &Config::themeProps}.orDefault(),
      Field{"proxiesStyleProps", &Config::proxiesStyleProps}, Field{"windowProps", &Config::windowProps},
      Field{"patchClashConfig", &Config::patchClashConfig}, Field{"excludeSSIDs", &Config::excludeSSIDs});
  return list;
}

bool ChainProxyConfig::operator==(const ChainProxyConfig &) const = default;
bool AppSettingProps::operator==(const AppSettingProps &) const = default;
bool NetworkProps::operator==(const NetworkProps &) const = default;
bool AccessControlProps::operator==(const AccessControlProps &) const = default;
bool VpnProps::operator==(const VpnProps &) const = default;
bool TextScale::operator==(const TextScale &) const = default;
bool ThemeProps::operator==(const ThemeProps &) const = default;
bool ProxiesStyleProps::operator==(const ProxiesStyleProps &) const = default;
bool WindowProps::operator==(const WindowProps &) const = default;
bool DAVProps::operator==(const DAVProps &) const = default;
bool HotKeyAction::operator==(const HotKeyAction &) const = default;
bool Config::operator==(const Config &) const = default;
