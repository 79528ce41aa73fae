#pragma once

#include "record.h"

enum class RouteMode { bypassPrivate, config };

enum class AccessControlMode { acceptSelected, rejectSelected };

enum class AccessSortType { none, name, time };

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
