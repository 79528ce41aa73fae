#pragma once

#include "color_scheme.h"
#include "core_settings.h"

// The configuration that survives a restart, section by section. What depends on the deployment begins empty here and
// is filled by defaultConfig().

// What QML reads too, as Settings.ThemeMode.
namespace Settings {
Q_NAMESPACE
QML_ELEMENT
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

enum class ThemeMode { system, light, dark };
Q_ENUM_NS(ThemeMode)

}  // namespace Settings
using Settings::ThemeMode;

enum class RouteMode { bypassPrivate, config };

enum class RestoreStrategy { compatible, override };

enum class ProxiesSortType { none, delay, name };

enum class ProxiesType { tab, list };

enum class ProxiesLayout { loose, standard, tight };

enum class ProxyCardType { expand, shrink, min };

enum class ProxiesIconStyle { none, standard, icon };

enum class ChainProxyProtocol { socks5, http };

enum class DashboardWidget {
  networkSpeed,
  outboundModeV2,
  outboundMode,
  trafficUsage,
  networkDetection,
  tunButton,
  vpnButton,
  systemProxyButton,
  intranetIp,
  memoryInfo
};

enum class AccessControlMode { acceptSelected, rejectSelected };

enum class AccessSortType { none, name, time };

enum class HotAction { start, view, mode, proxy, tun };

enum class KeyboardModifier { alt, capsLock, control, fn, meta, shift };

// A proxy of the user's own, through which the traffic leaves last.
struct ChainProxyConfig {
  QString name;
  ChainProxyProtocol protocol = ChainProxyProtocol::socks5;
  QString server;
  int port = 0;
  QString username;
  QString password;  // kept in the secret store
  // The entry's name there, if that isn't its present one for sure: while the store can't be read or written.
  std::optional<QString> passwordName;
  static PlainFields fields();
  bool operator==(const ChainProxyConfig &) const;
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
  static PlainFields fields();
  bool operator==(const AppSettingProps &) const;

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
  static PlainFields fields();
  bool operator==(const NetworkProps &) const;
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
  static PlainFields fields();
  bool operator==(const AccessControlProps &) const;
};

struct VpnProps {
  bool enable = true;
  bool systemProxy = true;
  bool ipv6 = false;
  bool allowBypass = true;
  bool dnsHijacking = false;
  AccessControlProps accessControlProps;
  static PlainFields fields();
  bool operator==(const VpnProps &) const;
};

struct TextScale {
  bool enable = false;
  double scale = 1;
  static PlainFields fields();
  bool operator==(const TextScale &) const;
};

// Colours are 0xAARRGGBB.
struct ThemeProps {
  std::optional<quint32> primaryColor;
  QList<quint32> primaryColors{0xFF795548, 0xFFD8C0C3, 0xFFFFFF00, 0xFFBBC9CC, 0xFFABD397, 0xFF08749F, 0xFF665390};
  ThemeMode themeMode = ThemeMode::light;
  SchemeVariant schemeVariant = SchemeVariant::content;
  bool pureBlack = false;
  TextScale textScale;
  static PlainFields fields();
  bool operator==(const ThemeProps &) const;
};

struct ProxiesStyleProps {
  ProxiesType type = ProxiesType::tab;
  ProxiesSortType sortType = ProxiesSortType::none;
  ProxiesLayout layout = ProxiesLayout::standard;
  ProxiesIconStyle iconStyle = ProxiesIconStyle::standard;
  ProxyCardType cardType = ProxyCardType::expand;
  static PlainFields fields();
  bool operator==(const ProxiesStyleProps &) const;
};

// A size of 0 means that none was saved yet.
struct WindowProps {
  double width = 0;
  double height = 0;
  std::optional<double> top;
  std::optional<double> left;
  static PlainFields fields();
  bool operator==(const WindowProps &) const;
};

// A WebDAV account from older data, which is only kept.
struct DAVProps {
  QString uri;
  QString user;
  QString password;
  QString fileName = "backup.zip";
  static PlainFields fields();
  bool operator==(const DAVProps &) const;
};

struct HotKeyAction {
  HotAction action{};
  std::optional<qint64> key;  // key code
  OrderedSet<KeyboardModifier> modifiers;
  static PlainFields fields();
  bool operator==(const HotKeyAction &) const;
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
  static PlainFields fields();
  bool operator==(const Config &) const;
};
