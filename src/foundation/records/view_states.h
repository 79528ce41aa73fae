#pragma once

#include "connections.h"
#include "groups.h"

// Values of the state that one folder computes and another shows or acts on.

// Where an address lies.
struct IpInfo {
  QString ip;
  QString countryCode;
  std::optional<double> latitude;
  std::optional<double> longitude;
  static constexpr auto fields =
      std::tuple{Field{"ip", &IpInfo::ip}, Field{"countryCode", &IpInfo::countryCode},
                 Field{"latitude", &IpInfo::latitude}, Field{"longitude", &IpInfo::longitude}};
  bool operator==(const IpInfo &) const = default;

  bool hasValidLocation() const {
    return latitude && longitude && qAbs(*latitude) <= 90 && qAbs(*longitude) <= 180;  // false for NaN
  }
};

struct NetworkDetectionState {
  bool isLoading = true;
  std::optional<IpInfo> ipInfo;
  std::optional<IpInfo> originIpInfo;  // without the connection
  static constexpr auto fields =
      std::tuple{Field{"isLoading", &NetworkDetectionState::isLoading}, Field{"ipInfo", &NetworkDetectionState::ipInfo},
                 Field{"originIpInfo", &NetworkDetectionState::originIpInfo}};
  bool operator==(const NetworkDetectionState &) const = default;
};

// What the system proxy depends on.
struct ProxyState {
  bool isStart = false;
  bool systemProxy = false;
  QStringList bypassDomain;
  int port = 0;
  static constexpr auto fields =
      std::tuple{Field{"isStart", &ProxyState::isStart}, Field{"systemProxy", &ProxyState::systemProxy},
                 Field{"bassDomain", &ProxyState::bypassDomain}, Field{"port", &ProxyState::port}};
  bool operator==(const ProxyState &) const = default;
};

// What the tray menu shows.
struct TrayState {
  Mode mode = Mode::rule;
  int port = 0;
  bool autoLaunch = false;
  bool systemProxy = false;
  bool tunEnable = false;
  bool isStart = false;
  std::optional<QString> locale;
  Brightness brightness = Brightness::dark;
  QList<Group> groups;
  OrderedMap<QString, QString> selectedMap;
  bool showTrayTitle = false;
  static constexpr auto fields = std::tuple{Field{"mode", &TrayState::mode},
                                            Field{"port", &TrayState::port},
                                            Field{"autoLaunch", &TrayState::autoLaunch},
                                            Field{"systemProxy", &TrayState::systemProxy},
                                            Field{"tunEnable", &TrayState::tunEnable},
                                            Field{"isStart", &TrayState::isStart},
                                            Field{"locale", &TrayState::locale},
                                            Field{"brightness", &TrayState::brightness},
                                            Field{"groups", &TrayState::groups},
                                            Field{"selectedMap", &TrayState::selectedMap},
                                            Field{"showTrayTitle", &TrayState::showTrayTitle}};
  bool operator==(const TrayState &) const = default;
};

struct TrayTitleState {
  Traffic traffic;
  bool showTrayTitle = false;
  static constexpr auto fields =
      std::tuple{Field{"traffic", &TrayTitleState::traffic}, Field{"showTrayTitle", &TrayTitleState::showTrayTitle}};
  bool operator==(const TrayTitleState &) const = default;
};

extern template PlainFields fieldsOf<IpInfo>();
extern template PlainFields fieldsOf<NetworkDetectionState>();
extern template PlainFields fieldsOf<ProxyState>();
extern template PlainFields fieldsOf<TrayState>();
extern template PlainFields fieldsOf<TrayTitleState>();
