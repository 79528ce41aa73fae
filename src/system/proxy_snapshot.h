#pragma once

#include "network_services.h"
#include "record.h"

// The proxy settings of one network service, and the commands that change them.

inline const QString localAddress = QStringLiteral("127.0.0.1");

struct ProxyServerSetting {
  bool enabled = false;
  QString server;
  int port = 0;
  bool needsPassword = false;

  bool namesLocalPort(int localPort) const { return server == localAddress && port == localPort; }
  bool hasAddressOf(const ProxyServerSetting &other) const { return server == other.server && port == other.port; }

  static PlainFields fields();
  bool operator==(const ProxyServerSetting &) const;
};

// A script at an address tells which proxy to take.
struct AutoProxyUrlSetting {
  bool enabled = false;
  QString url;  // as the tool prints it: "(null)" if there is none
  static PlainFields fields();
  bool operator==(const AutoProxyUrlSetting &) const;
};

struct ServiceProxySnapshot {
  ProxyServerSetting web;
  ProxyServerSetting secureWeb;
  ProxyServerSetting socks;
  AutoProxyUrlSetting automaticProxy;
  bool autoDiscovery = false;
  QStringList bypassDomains;
  static PlainFields fields();
  bool operator==(const ServiceProxySnapshot &) const;
};

inline constexpr std::array proxyServers{&ServiceProxySnapshot::web, &ServiceProxySnapshot::secureWeb,
                                         &ServiceProxySnapshot::socks};

// None if any of it can't be read or isn't understood.
QCoro::Task<std::optional<ServiceProxySnapshot>> readServiceSnapshot(NetworkTools &tools, QString service,
                                                                     QString serviceId);

// As far as the system's own entries tell: they needn't have the address of what is off.
ServiceProxySnapshot proxySettingsOf(const SystemEntries &entries);

// The service as the program sets it: all traffic goes to the local port. A password can't be read, to give it back
// later, so an entry with one is only switched off, unless no other is left.
ServiceProxySnapshot withLocalProxy(ServiceProxySnapshot settings, int port, const QStringList &bypassDomains);
bool usesLocalProxyAlone(const ServiceProxySnapshot &settings, int port);
// The service with what points to the local port switched off.
ServiceProxySnapshot withoutLocalProxy(ServiceProxySnapshot settings, int port);

// Brings a service from one state to the other. None if they already agree: an entry that is to be off and without an
// address may keep the one that it has, since the tool can't take it away.
QList<OsCommand> changeCommands(const QString &service, const ServiceProxySnapshot &from,
                                const ServiceProxySnapshot &to);
