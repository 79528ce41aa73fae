#pragma once

#include "app_settings.h"
#include "core_settings.h"
#include "network_settings.h"
#include "theme_settings.h"

// The configuration that survives a restart, section by section. What depends on the deployment begins empty here and
// is filled by defaultConfig().

enum class ProxiesSortType { none, delay, name };

enum class ProxiesType { tab, list };

enum class ProxiesLayout { loose, standard, tight };

enum class ProxyCardType { expand, shrink, min };

enum class ProxiesIconStyle { none, standard, icon };

enum class HotAction { start, view, mode, proxy, tun };

enum class KeyboardModifier { alt, capsLock, control, fn, meta, shift };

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
