#include "settings.h"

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

bool ProxiesStyleProps::operator==(const ProxiesStyleProps &) const = default;
bool WindowProps::operator==(const WindowProps &) const = default;
bool DAVProps::operator==(const DAVProps &) const = default;
bool HotKeyAction::operator==(const HotKeyAction &) const = default;
bool Config::operator==(const Config &) const = default;
