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
  QString primaryDevice;
  QStringList ids;
  bool operator==(const ActiveServices &) const = default;
};

// A Wi-Fi, an Ethernet port, a telephone, and the service that the system lists for it.
struct HardwarePort {
  QString service;
  QString port;
  QString device;  // empty for a VPN
  bool operator==(const HardwarePort &) const = default;
};

// A dictionary of the system's, by its keys.
using SystemEntries = QHash<QString, QString>;

struct NetworkServices {
  ActiveServices active;
  QList<HardwarePort> ports;
  QHash<QString, QString> names;          // by id, as `networksetup` knows them
  QHash<QString, SystemEntries> proxies;  // by id

  // None for a name that no service bears, or more than one: the tools know services by their names alone.
  std::optional<ServiceIdentity> identityOf(const QString &name) const;
  // The name of the service at the device; empty if there is none, or more than one of that device or name.
  QString nameAt(const QString &device) const;
};

QCoro::Task<std::optional<ActiveServices>> readActiveServices(NetworkTools &tools);
// Who says which services he needs, besides the one that carries the traffic, may get no other names and no proxies, in
// half the time.
QCoro::Task<std::optional<NetworkServices>> readNetworkServices(NetworkTools &tools,
                                                                std::optional<QStringList> neededIds = {});

// The service that carries the traffic, and those among which it was found.
struct PrimaryService {
  QString name;
  ServiceIdentity identity;
  ActiveServices among;
};
QCoro::Task<std::optional<PrimaryService>> readPrimaryService(NetworkTools &tools);

// The device that carries the traffic, as "en0"; empty without a network, none if that can't be known.
QCoro::Task<std::optional<QString>> readDefaultDevice(NetworkTools &tools);
// Whether a VPN carries what goes through the device.
bool isTunnel(const QString &device);

// Without disabled services.
QList<HardwarePort> parseNetworkServiceOrder(const QString &text);
// What `scutil` says to each "show": a dictionary, or that there is none.
QList<SystemEntries> parseSystemEntries(const QString &text);
// "Enabled: Yes" and the like.
QHash<QString, QString> parseKeyValueLines(const QString &text);
// One entry a line, or a sentence that says that there are none.
QStringList parseEntries(const QString &text);
