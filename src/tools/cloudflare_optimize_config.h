#pragma once

#include "json.h"

struct CloudflareOptimizeTarget {
  QString domain;
  int port = 443;
  bool operator==(const CloudflareOptimizeTarget &) const = default;
};

// What the operator says about the search for faster addresses.
struct CloudflareOptimizeConfig {
  QList<CloudflareOptimizeTarget> targets = {};  // names for which an address may be used
  QStringList candidateIps = {};
  int candidateCount = 48;
  int downloadBytes = 2000000;
  int topCount = 5;
  bool operator==(const CloudflareOptimizeConfig &) const = default;
};

// From the remote configuration. What is missing or unreadable there is as usual.
CloudflareOptimizeConfig parseOptimizeConfig(const Json &payload);
