#pragma once

#include "enums.h"
#include "record.h"

// The user's own settings for the core, which are laid over every profile. What depends on the deployment begins empty
// here and is filled by defaultConfig().

struct Tun {
  bool enable = false;
  QString device = "Pravolt";
  bool autoRoute = false;
  TunStack stack = TunStack::mixed;
  QStringList dnsHijack{"any:53"};
  QStringList routeAddress;
  static constexpr auto fields = std::tuple{Field{"enable", &Tun::enable},
                                            Field{"device", &Tun::device},
                                            Field{"autoRoute", &Tun::autoRoute}.key("auto-route"),
                                            Field{"stack", &Tun::stack},
                                            Field{"dnsHijack", &Tun::dnsHijack}.key("dns-hijack"),
                                            Field{"routeAddress", &Tun::routeAddress}.key("route-address")};
  bool operator==(const Tun &) const = default;
};

struct FallbackFilter {
  bool geoip = true;
  QString geoipCode = "CN";
  QStringList geosite;
  QStringList ipcidr{"240.0.0.0/4"};
  QStringList domain;
  static constexpr auto fields = std::tuple{
      Field{"geoip", &FallbackFilter::geoip}, Field{"geoipCode", &FallbackFilter::geoipCode}.key("geoip-code"),
      Field{"geosite", &FallbackFilter::geosite}, Field{"ipcidr", &FallbackFilter::ipcidr},
      Field{"domain", &FallbackFilter::domain}};
  bool operator==(const FallbackFilter &) const = default;
};

struct Dns {
  bool enable = true;
  QString listen = "0.0.0.0:1053";
  bool preferH3 = false;
  bool useHosts = true;
  bool useSystemHosts = true;
  bool respectRules = false;
  bool ipv6 = false;
  QStringList defaultNameserver;
  DnsMode enhancedMode = DnsMode::fakeIp;
  QString fakeIpRange = "198.18.0.1/16";
  QStringList fakeIpFilter;
  OrderedMap<QString, QString> nameserverPolicy;
  QStringList nameserver;
  QStringList fallback;
  QStringList proxyServerNameserver;
  FallbackFilter fallbackFilter;
  static constexpr auto fields =
      std::tuple{Field{"enable", &Dns::enable},
                 Field{"listen", &Dns::listen},
                 Field{"preferH3", &Dns::preferH3}.key("prefer-h3"),
                 Field{"useHosts", &Dns::useHosts}.key("use-hosts"),
                 Field{"useSystemHosts", &Dns::useSystemHosts}.key("use-system-hosts"),
                 Field{"respectRules", &Dns::respectRules}.key("respect-rules"),
                 Field{"ipv6", &Dns::ipv6},
                 Field{"defaultNameserver", &Dns::defaultNameserver}.key("default-nameserver"),
                 Field{"enhancedMode", &Dns::enhancedMode}.key("enhanced-mode"),
                 Field{"fakeIpRange", &Dns::fakeIpRange}.key("fake-ip-range"),
                 Field{"fakeIpFilter", &Dns::fakeIpFilter}.key("fake-ip-filter"),
                 Field{"nameserverPolicy", &Dns::nameserverPolicy}.key("nameserver-policy"),
                 Field{"nameserver", &Dns::nameserver},
                 Field{"fallback", &Dns::fallback},
                 Field{"proxyServerNameserver", &Dns::proxyServerNameserver}.key("proxy-server-nameserver"),
                 Field{"fallbackFilter", &Dns::fallbackFilter}.key("fallback-filter")};
  bool operator==(const Dns &) const = default;
};

struct PatchClashConfig {
  int mixedPort = 7890;
  int socksPort = 0;
  int port = 0;
  int redirPort = 0;
  int tproxyPort = 0;
  Mode mode = Mode::rule;
  bool allowLan = false;
  LogLevel logLevel = LogLevel::error;
  bool ipv6 = false;
  FindProcessMode findProcessMode = FindProcessMode::always;
  int keepAliveInterval = 30;  // seconds
  bool unifiedDelay = true;
  bool tcpConcurrent = true;
  Tun tun;
  Dns dns;
  OrderedMap<GeoResource, QString> geoXUrl;
  GeodataLoader geodataLoader = GeodataLoader::memconservative;
  std::optional<QString> globalUa;
  ExternalControllerStatus externalController = ExternalControllerStatus::close;
  OrderedMap<QString, QString> hosts;
  bool geoAutoUpdate = false;
  int geoUpdateInterval = 24;  // hours
  static constexpr auto fields = std::tuple{
      Field{"mixedPort", &PatchClashConfig::mixedPort}.key("mixed-port"),
      Field{"socksPort", &PatchClashConfig::socksPort}.key("socks-port"),
      Field{"port", &PatchClashConfig::port},
      Field{"redirPort", &PatchClashConfig::redirPort}.key("redir-port"),
      Field{"tproxyPort", &PatchClashConfig::tproxyPort}.key("tproxy-port"),
      Field{"mode", &PatchClashConfig::mode},
      Field{"allowLan", &PatchClashConfig::allowLan}.key("allow-lan"),
      Field{"logLevel", &PatchClashConfig::logLevel}.key("log-level"),
      Field{"ipv6", &PatchClashConfig::ipv6},
      Field{"findProcessMode", &PatchClashConfig::findProcessMode}.key("find-process-mode").orDefaultIfUnknown(),
      Field{"keepAliveInterval", &PatchClashConfig::keepAliveInterval}.key("keep-alive-interval"),
      Field{"unifiedDelay", &PatchClashConfig::unifiedDelay}.key("unified-delay"),
      Field{"tcpConcurrent", &PatchClashConfig::tcpConcurrent}.key("tcp-concurrent"),
      Field{"tun", &PatchClashConfig::tun}.orDefault(),
      Field{"dns", &PatchClashConfig::dns}.orDefault(),
      Field{"geoXUrl", &PatchClashConfig::geoXUrl}.key("geox-url"),
      Field{"geodataLoader", &PatchClashConfig::geodataLoader}.key("geodata-loader"),
      Field{"globalUa", &PatchClashConfig::globalUa}.key("global-ua"),
      Field{"externalController", &PatchClashConfig::externalController}.key("external-controller"),
      Field{"hosts", &PatchClashConfig::hosts},
      Field{"geoAutoUpdate", &PatchClashConfig::geoAutoUpdate}.key("geo-auto-update"),
      Field{"geoUpdateInterval", &PatchClashConfig::geoUpdateInterval}.key("geo-update-interval")};
  bool operator==(const PatchClashConfig &) const = default;
};

// What a running core takes over without reading its document again.
struct UpdateParams {
  Tun tun;
  int mixedPort = 0;
  bool allowLan = false;
  FindProcessMode findProcessMode = FindProcessMode::always;
  Mode mode = Mode::rule;
  LogLevel logLevel = LogLevel::error;
  bool ipv6 = false;
  bool tcpConcurrent = false;
  ExternalControllerStatus externalController = ExternalControllerStatus::close;
  bool unifiedDelay = false;
  bool geoAutoUpdate = false;
  int geoUpdateInterval = 0;  // hours
  static constexpr auto fields =
      std::tuple{Field{"tun", &UpdateParams::tun},
                 Field{"mixedPort", &UpdateParams::mixedPort}.key("mixed-port"),
                 Field{"allowLan", &UpdateParams::allowLan}.key("allow-lan"),
                 Field{"findProcessMode", &UpdateParams::findProcessMode}.key("find-process-mode"),
                 Field{"mode", &UpdateParams::mode},
                 Field{"logLevel", &UpdateParams::logLevel}.key("log-level"),
                 Field{"ipv6", &UpdateParams::ipv6},
                 Field{"tcpConcurrent", &UpdateParams::tcpConcurrent}.key("tcp-concurrent"),
                 Field{"externalController", &UpdateParams::externalController}.key("external-controller"),
                 Field{"unifiedDelay", &UpdateParams::unifiedDelay}.key("unified-delay"),
                 Field{"geoAutoUpdate", &UpdateParams::geoAutoUpdate}.key("geo-auto-update"),
                 Field{"geoUpdateInterval", &UpdateParams::geoUpdateInterval}.key("geo-update-interval")};
  bool operator==(const UpdateParams &) const = default;
};

// The TUN section as the core gets it: it sets the routes itself, for all addresses.
inline Tun effectiveTun(Tun tun) {
  tun.autoRoute = true;
  tun.routeAddress.clear();
  return tun;
}

inline UpdateParams updateParamsOf(const PatchClashConfig &settings) {
  return {.tun = effectiveTun(settings.tun),
          .mixedPort = settings.mixedPort,
          .allowLan = settings.allowLan,
          .findProcessMode = settings.findProcessMode,
          .mode = settings.mode,
          .logLevel = settings.logLevel,
          .ipv6 = settings.ipv6,
          .tcpConcurrent = settings.tcpConcurrent,
          .externalController = settings.externalController,
          .unifiedDelay = settings.unifiedDelay,
          .geoAutoUpdate = settings.geoAutoUpdate,
          .geoUpdateInterval = settings.geoUpdateInterval};
}

extern template PlainFields fieldsOf<Tun>();
extern template PlainFields fieldsOf<FallbackFilter>();
extern template PlainFields fieldsOf<Dns>();
extern template PlainFields fieldsOf<PatchClashConfig>();
extern template PlainFields fieldsOf<UpdateParams>();
