#pragma once

#include "core_surroundings.h"
#include "records/core_settings.h"
#include "records/profiles.h"

class AppDatabase;
class AppPaths;
struct AppState;
class CoreActionController;
class CoreApi;
class CoreGroups;
class CoreInputs;
class ProfileList;

// What the connection works with.
struct ConnectionTools {
  AppState &state;
  AppDatabase &database;
  ProfileList &profiles;
  const AppPaths &paths;
  const CoreApi &api;
  CoreActionController &control;
  CoreGroups &groups;
  const CoreInputs &inputs;
  CoreSurroundings surroundings;
};

struct ApplyOptions {
  bool force = false;                   // also when the core has this very document
  bool silent = false;                  // without the mark that nodes are loading
  std::optional<Profile> profile = {};  // instead of the current one
  std::optional<Mode> mode = {};        // instead of that of the settings
  Wanted stillWanted = {};
};

enum class ApplyOutcome { completed, handoffToCoreRestart };

// What the core runs on.
struct AppliedConfiguration {
  std::optional<QString> digest;
  std::optional<qint64> profileId;
  QString matchRuleExit;
  QString globalExit;
  bool operator==(const AppliedConfiguration &) const = default;
};

// What the event log keeps of a failure at the core, after what else it is told.
Json coreFailureFields(const std::exception_ptr &failure, Json fields = Json::object());
