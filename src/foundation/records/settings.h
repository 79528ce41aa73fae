#pragma once

#include "core_settings.h"

// The configuration that survives a restart, section by section. What depends on the deployment begins empty here and
// is filled by defaultConfig().

// A proxy of the user's own, through which the traffic leaves last.
struct ChainProxyConfig {
  QString name;
  ChainProxyProtocol protocol = ChainProxyProtocol::socks5;
  QString server;
  int port = 0;
  QString username;
  QString password;  // kept in the secret store
  static constexpr auto fields = std::tuple{Field{"name", &ChainProxyConfig::name}.required(),
                                            Field{"protocol", &ChainProxyConfig::protocol}.orDefaultIfUnknown(),
                                            Field{"server", &ChainProxyConfig::server}.required(),
                                            Field{"port", &ChainProxyConfig::port}.required(),
                                            Field{"username", &ChainProxyConfig::username},
                                            Field{"password", &ChainProxyConfig::password}.secret().unwritten()};
  bool operator==(const ChainProxyConfig &) const = default;
};

struct AppSettingProps {
  std::optional<QString> locale;
  QList<DashboardWidget> dashboardWidgets{DashboardWidget::networkSpeed,     DashboardWidget::systemProxyButton,
                                          DashboardWidget::tunButton,        DashboardWidget::outboundMode,
                                          DashboardWidget::networkDetection, DashboardWidget::trafficUsage,
                                          DashboardWidget::intranetIp};
  bool onlyStatisticsProxy = false;
  bool autoLaunch = false;
  bool silentLaunch = false;
  bool autoRun = false;
  bool openLogs = false;
  bool closeConnections = false;
  QString testUrl;
  bool isAnimateToPage = true;
  bool autoCheckUpdate = true;
  bool showLabel = false;
  bool crashlyticsTip = false;
  bool crashlytics = false;
  bool minimizeOnExit = true;
  bool hidden = false;
  bool developerMode = false;
  bool campusNetworkEnabled = false;
  QString campusOperator = "telecom";
  OrderedMap<QString, OrderedMap<QString, QString>> campusHostsByOperator;  // the order numbers the entry routes
  QList<ChainProxyConfig> chainProxies;
  std::optional<QString> activeChainProxyName;
  RestoreStrategy restoreStrategy = RestoreStrategy::compatible;
  bool showTrayTitle = true;
  QString customUserAgent;
  bool skipGlobalModeConfirmation = false;
  static constexpr auto fields =
      std::tuple{Field{"locale", &AppSettingProps::locale},
                 Field{"dashboardWidgets", &AppSettingProps::dashboardWidgets}.orDefault(),
                 Field{"onlyStatisticsProxy", &AppSettingProps::onlyStatisticsProxy},
                 Field{"autoLaunch", &AppSettingProps::autoLaunch},
                 Field{"silentLaunch", &AppSettingProps::silentLaunch},
                 Field{"autoRun", &AppSettingProps::autoRun},
                 Field{"openLogs", &AppSettingProps::openLogs},
                 Field{"closeConnections", &AppSettingProps::closeConnections},
                 Field{"testUrl", &AppSettingProps::testUrl},
                 Field{"isAnimateToPage", &AppSettingProps::isAnimateToPage},
                 Field{"autoCheckUpdate", &AppSettingProps::autoCheckUpdate},
                 Field{"showLabel", &AppSettingProps::showLabel},
                 Field{"crashlyticsTip", &AppSettingProps::crashlyticsTip},
                 Field{"crashlytics", &AppSettingProps::crashlytics},
                 Field{"minimizeOnExit", &AppSettingProps::minimizeOnExit},
                 Field{"hidden", &AppSettingProps::hidden},
                 Field{"developerMode", &AppSettingProps::developerMode},
                 Field{"campusNetworkEnabled", &AppSettingProps::campusNetworkEnabled},
                 Field{"campusOperator", &AppSettingProps::campusOperator},
                 Field{"campusHostsByOperator", &AppSettingProps::campusHostsByOperator},
                 Field{"chainProxies", &AppSettingProps::chainProxies},
                 Field{"activeChainProxyName", &AppSettingProps::activeChainProxyName},
                 Field{"restoreStrategy", &AppSettingProps::restoreStrategy},
                 Field{"showTrayTitle", &AppSettingProps::showTrayTitle},
                 Field{"customUserAgent", &AppSettingProps::customUserAgent},
                 Field{"skipGlobalModeConfirmation", &AppSettingProps::skipGlobalModeConfirmation}};
  bool operator==(const AppSettingProps &) const = default;

  std::optional<ChainProxyConfig> activeChainProxy() const {
    for (const ChainProxyConfig &proxy : chainProxies)
      if (proxy.name == activeChainProxyName) return proxy;
    return {};
  }
};

struct NetworkProps {
  bool systemProxy = true;
  QStringList bypassDomain;
  bool bypassDomainRouting = false;
  QString bypassDomainDns = "system://";
  RouteMode routeMode = RouteMode::config;
  bool autoSetSystemDns = true;
  bool appendSystemDns = false;
  static constexpr auto fields = std::tuple{Field{"systemProxy", &NetworkProps::systemProxy},
                                            Field{"bypassDomain", &NetworkProps::bypassDomain},
                                            Field{"bypassDomainRouting", &NetworkProps::bypassDomainRouting},
                                            Field{"bypassDomainDns", &NetworkProps::bypassDomainDns},
                                            Field{"routeMode", &NetworkProps::routeMode},
                                            Field{"autoSetSystemDns", &NetworkProps::autoSetSystemDns},
                                            Field{"appendSystemDns", &NetworkProps::appendSystemDns}};
  bool operator==(const NetworkProps &) const = default;
};

struct AccessControlProps {
  bool enable = false;
  AccessControlMode mode = AccessControlMode::rejectSelected;
  QStringList acceptList;
  QStringList rejectList;
  AccessSortType sort = AccessSortType::none;
  bool isFilterSystemApp = true;
  bool isFilterNonInternetApp = true;
  bool isFilterNonLaunchableApp = true;
  static constexpr auto fields =
      std::tuple{Field{"enable", &AccessControlProps::enable},
                 Field{"mode", &AccessControlProps::mode},
                 Field{"acceptList", &AccessControlProps::acceptList},
                 Field{"rejectList", &AccessControlProps::rejectList},
                 Field{"sort", &AccessControlProps::sort},
                 Field{"isFilterSystemApp", &AccessControlProps::isFilterSystemApp},
                 Field{"isFilterNonInternetApp", &AccessControlProps::isFilterNonInternetApp},
                 Field{"isFilterNonLaunchableApp", &AccessControlProps::isFilterNonLaunchableApp}};
  bool operator==(const AccessControlProps &) const = default;
};

struct VpnProps {
  bool enable = true;
  bool systemProxy = true;
  bool ipv6 = false;
  bool allowBypass = true;
  bool dnsHijacking = false;
  AccessControlProps accessControlProps;
  static constexpr auto fields = std::tuple{Field{"enable", &VpnProps::enable},
                                            Field{"systemProxy", &VpnProps::systemProxy},
                                            Field{"ipv6", &VpnProps::ipv6},
                                            Field{"allowBypass", &VpnProps::allowBypass},
                                            Field{"dnsHijacking", &VpnProps::dnsHijacking},
                                            Field{"accessControlProps", &VpnProps::accessControlProps}};
  bool operator==(const VpnProps &) const = default;
};

struct TextScale {
  bool enable = false;
  double scale = 1;
  static constexpr auto fields = std::tuple{Field{"enable", &TextScale::enable}, Field{"scale", &TextScale::scale}};
  bool operator==(const TextScale &) const = default;
};

// Colours are 0xAARRGGBB.
struct ThemeProps {
  std::optional<quint32> primaryColor;
  QList<quint32> primaryColors{0xFF795548, 0xFFD8C0C3, 0xFFFFFF00, 0xFFBBC9CC, 0xFFABD397, 0xFF08749F, 0xFF665390};
  ThemeMode themeMode = ThemeMode::light;
  SchemeVariant schemeVariant = SchemeVariant::content;
  bool pureBlack = false;
  TextScale textScale;
  static constexpr auto fields = std::tuple{Field{"primaryColor", &ThemeProps::primaryColor}.noneIfAbsent(),
                                            Field{"primaryColors", &ThemeProps::primaryColors},
                                            Field{"themeMode", &ThemeProps::themeMode},
                                            Field{"schemeVariant", &ThemeProps::schemeVariant},
                                            Field{"pureBlack", &ThemeProps::pureBlack},
                                            Field{"textScale", &ThemeProps::textScale}};
  bool operator==(const ThemeProps &) const = default;
};

struct ProxiesStyleProps {
  ProxiesType type = ProxiesType::tab;
  ProxiesSortType sortType = ProxiesSortType::none;
  ProxiesLayout layout = ProxiesLayout::standard;
  ProxiesIconStyle iconStyle = ProxiesIconStyle::standard;
  ProxyCardType cardType = ProxyCardType::expand;
  static constexpr auto fields =
      std::tuple{Field{"type", &ProxiesStyleProps::type}, Field{"sortType", &ProxiesStyleProps::sortType},
                 Field{"layout", &ProxiesStyleProps::layout}, Field{"iconStyle", &ProxiesStyleProps::iconStyle},
                 Field{"cardType", &ProxiesStyleProps::cardType}};
  bool operator==(const ProxiesStyleProps &) const = default;
};

// A size of 0 means that none was saved yet.
struct WindowProps {
  double width = 0;
  double height = 0;
  std::optional<double> top;
  std::optional<double> left;
  static constexpr auto fields = std::tuple{Field{"width", &WindowProps::width}, Field{"height", &WindowProps::height},
                                            Field{"top", &WindowProps::top}, Field{"left", &WindowProps::left}};
  bool operator==(const WindowProps &) const = default;
};

// A WebDAV account from older data, which is only kept.
struct DAVProps {
  QString uri;
  QString user;
  QString password;
  QString fileName = "backup.zip";
  static constexpr auto fields =
      std::tuple{Field{"uri", &DAVProps::uri}.required(), Field{"user", &DAVProps::user}.required(),
                 Field{"password", &DAVProps::password}.secret(), Field{"fileName", &DAVProps::fileName}};
  bool operator==(const DAVProps &) const = default;
};

struct HotKeyAction {
  HotAction action{};
  std::optional<qint64> key;  // key code
  OrderedSet<KeyboardModifier> modifiers;
  static constexpr auto fields =
      std::tuple{Field{"action", &HotKeyAction::action}.required(), Field{"key", &HotKeyAction::key},
                 Field{"modifiers", &HotKeyAction::modifiers}};
  bool operator==(const HotKeyAction &) const = default;
};

struct Config {
  std::optional<qint64> currentProfileId;
  bool overrideDns = false;
  QList<HotKeyAction> hotKeyActions;
  AppSettingProps appSettingProps;
  std::optional<DAVProps> davProps;
  NetworkProps networkProps;
  VpnProps vpnProps;
  ThemeProps themeProps;
  ProxiesStyleProps proxiesStyleProps;
  WindowProps windowProps;
  PatchClashConfig patchClashConfig;
  QStringList excludeSSIDs;
  static constexpr auto fields = std::tuple{Field{"currentProfileId", &Config::currentProfileId}.id(),
                                            Field{"overrideDns", &Config::overrideDns},
                                            Field{"hotKeyActions", &Config::hotKeyActions},
                                            Field{"appSettingProps", &Config::appSettingProps}.orDefault(),
                                            Field{"davProps", &Config::davProps},
                                            Field{"networkProps", &Config::networkProps},
                                            Field{"vpnProps", &Config::vpnProps},
                                            Field{"themeProps", &Config::themeProps}.orDefault(),
                                            Field{"proxiesStyleProps", &Config::proxiesStyleProps},
                                            Field{"windowProps", &Config::windowProps},
                                            Field{"patchClashConfig", &Config::patchClashConfig},
                                            Field{"excludeSSIDs", &Config::excludeSSIDs}};
  bool operator==(const Config &) const = default;
};

extern template PlainFields fieldsOf<ChainProxyConfig>();
extern template PlainFields fieldsOf<AppSettingProps>();
extern template PlainFields fieldsOf<NetworkProps>();
extern template PlainFields fieldsOf<AccessControlProps>();
extern template PlainFields fieldsOf<VpnProps>();
extern template PlainFields fieldsOf<TextScale>();
extern template PlainFields fieldsOf<ThemeProps>();
extern template PlainFields fieldsOf<ProxiesStyleProps>();
extern template PlainFields fieldsOf<WindowProps>();
extern template PlainFields fieldsOf<DAVProps>();
extern template PlainFields fieldsOf<HotKeyAction>();
extern template PlainFields fieldsOf<Config>();
