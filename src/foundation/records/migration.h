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
  static constexpr auto fields =
      std::tuple{Field{"configMap", &MigrationData::configMap}, Field{"rules", &MigrationData::rules},
                 Field{"scripts", &MigrationData::scripts},     Field{"profiles", &MigrationData::profiles},
                 Field{"links", &MigrationData::links},         Field{"proxyGroups", &MigrationData::proxyGroups}};
  bool operator==(const MigrationData &) const = default;
};

extern template PlainFields fieldsOf<MigrationData>();
