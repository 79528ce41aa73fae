#pragma once

#include <QHash>

#include "network_tools.h"
#include "record.h"

// Which network services the Mac has, such as "Wi-Fi" and "USB 10/100/1000 LAN".

// What tells a service from all others, whatever it is called.
struct ServiceIdentity {
  QString networkSetId;  // the network location that it belongs to
  QString serviceId;
  static PlainFields fields();
  bool operator==(const ServiceIdentity &) const;
};

// The services that are active in the present location.
struct ActiveServices {
  QString networkSetId;
  QString primaryId;  // of the one that carries the traffic; empty if the system names none
  QStringList ids;
  bool operator==(const ActiveServices &) const = default;
};

struct NetworkServices {
  ActiveServices active;
  QHash<QString, QString> names;  // by id

  // None for a name that no service bears, or more than one: the tools know services by their names alone.
  std::optional<ServiceIdentity> identityOf(const QString &name) const;
};

QCoro::Task<std::optional<ActiveServices>> readActiveServices(NetworkTools &tools);
QCoro::Task<std::optional<NetworkServices>> readNetworkServices(NetworkTools &tools);

// The names of all services that the user hasn't disabled.
QCoro::Task<std::optional<QStringList>> listEnabledServices(NetworkTools &tools);

// The name of the service that the default route leads to; empty without a network.
QCoro::Task<QString> findDefaultRouteService(NetworkTools &tools);

// The device that carries the traffic, as "en0"; empty without a network, none if that can't be known.
QCoro::Task<std::optional<QString>> readDefaultDevice(NetworkTools &tools);
// Whether a VPN carries what goes through the device.
bool isTunnel(const QString &device);

// A Wi-Fi, an Ethernet port, a telephone, as the system lists them.
struct HardwarePort {
  QString service;
  QString port;
  bool operator==(const HardwarePort &) const = default;
};

// By device. One that two services name is left out, and so are disabled services.
QHash<QString, HardwarePort> parseNetworkServiceOrder(const QString &text);
// "Enabled: Yes" and the like.
QHash<QString, QString> parseKeyValueLines(const QString &text);
// One entry a line, or a sentence that says that there are none.
QStringList parseEntries(const QString &text);
