#pragma once

#include "core_settings.h"

// What the core knows of a connection. Ports are texts, as it sends them.
struct Metadata {
  qint64 uid = 0;
  QString network;
  QString sourceIP;
  QString sourcePort;
  QString destinationIP;
  QString destinationPort;
  QString host;
  std::optional<DnsMode> dnsMode;
  QString process;
  QString processPath;
  QString remoteDestination;
  QStringList sourceGeoIP;
  QStringList destinationGeoIP;
  QString destinationIPASN;
  QString sourceIPASN;
  QString specialRules;
  QString specialProxy;
  static PlainFields fields();
  bool operator==(const Metadata &) const;
};

// One connection through the core. Several records may have the same id: each report makes a new one.
struct TrackerInfo {
  QString id;
  qint64 upload = 0;
  qint64 download = 0;
  QDateTime start;
  Metadata metadata;
  QStringList chains;
  QString rule;
  QString rulePayload;
  std::optional<qint64> downloadSpeed;
  std::optional<qint64> uploadSpeed;
  static PlainFields fields();
  bool operator==(const TrackerInfo &) const;
};

// Bytes: of the last second, or in all.
struct Traffic {
  double up = 0;
  double down = 0;
  static PlainFields fields();
  bool operator==(const Traffic &) const;
};
