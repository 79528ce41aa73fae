#pragma once

#include "app_database.h"
#include "records/core_settings.h"
#include "records/profiles.h"
#include "records/rules.h"

struct AppState;

// What the user has set for a profile besides its own configuration. Which lists are filled depends on the type.
struct SetupState {
  std::optional<qint64> profileId;
  std::optional<qint64> profileLastUpdateDate;  // milliseconds since the epoch
  OverwriteType overwriteType = OverwriteType::standard;
  QList<Rule> rules;              // custom
  QList<ProxyGroup> proxyGroups;  // custom
  QList<Rule> addedRules;         // standard
  std::optional<Script> script;   // script
  bool overrideDns = false;
  Dns dns;
  static PlainFields fields();
  bool operator==(const SetupState &) const;
};

// Reads it anew, as it is now.
QCoro::Task<SetupState> buildSetupState(const AppState &state, AppDatabase &database, std::optional<qint64> profileId);
