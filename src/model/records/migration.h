#pragma once

#include "profiles.h"
#include "rules.h"

// What the conversion of an older program's configuration yields.
struct MigrationData {
  AnyJson configMap;
  QList<Rule> rules;
  QList<Script> scripts;
  QList<Profile> profiles;
  QList<ProfileRuleLink> links;
  QList<ProxyGroup> proxyGroups;  // older programs had none
  static PlainFields fields();
  bool operator==(const MigrationData &) const;
};
