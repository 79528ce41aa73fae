#include "view_states.h"

PlainFields IpInfo::fields() {
  static const auto list = plainFields(Field{"ip", &IpInfo::ip}, Field{"countryCode", &IpInfo::countryCode},
                                       Field{"latitude", &IpInfo::latitude}, Field{"longitude", &IpInfo::longitude});
  return list;
}

PlainFields NetworkDetectionState::fields() {
  static const auto list = plainFields(Field{"isLoading", &NetworkDetectionState::isLoading},
                                       Field{"ipInfo", &NetworkDetectionState::ipInfo},
                                       Field{"originIpInfo", &NetworkDetectionState::originIpInfo});
  return list;
}

PlainFields ProxyState::fields() {
  static const auto list =
      plainFields(Field{"isStart", &ProxyState::isStart}, Field{"systemProxy", &ProxyState::systemProxy},
                  Field{"bassDomain", &ProxyState::bypassDomain}, Field{"port", &ProxyState::port});
  return list;
}

PlainFields TrayState::fields() {
  static const auto list = plainFields(
      Field{"mode", &TrayState::mode}, Field{"port", &TrayState::port}, Field{"autoLaunch", &TrayState::autoLaunch},
      Field{"systemProxy", &TrayState::systemProxy}, Field{"tunEnable", &TrayState::tunEnable},
      Field{"isStart", &TrayState::isStart}, Field{"locale", &TrayState::locale},
      Field{"brightness", &TrayState::brightness}, Field{"groups", &TrayState::groups},
      Field{"selectedMap", &TrayState::selectedMap}, Field{"showTrayTitle", &TrayState::showTrayTitle});
  return list;
}

PlainFields TrayTitleState::fields() {
  static const auto list =
      plainFields(Field{"traffic", &TrayTitleState::traffic}, Field{"showTrayTitle", &TrayTitleState::showTrayTitle});
  return list;
}

bool IpInfo::operator==(const IpInfo &) const = default;
bool NetworkDetectionState::operator==(const NetworkDetectionState &) const = default;
bool ProxyState::operator==(const ProxyState &) const = default;
bool TrayState::operator==(const TrayState &) const = default;
bool TrayTitleState::operator==(const TrayTitleState &) const = default;
