#pragma once

#include "app_database.h"
#include "local_secret_store.h"
#include "preference_store.h"

// Everything that outlasts a run. Nothing is read before it's asked for.
struct Storage {
  Storage(const AppPaths &paths, const DeploymentSettings &deployment)
      : paths(paths), preferences(paths), secrets(paths), database(paths), settings(preferences, secrets, deployment) {}

  // Before the process ends: gives database, secrets and event log a moment to bring what was begun to the disk.
  QCoro::Task<> finishWrites(std::chrono::milliseconds limit = std::chrono::seconds(1));

  AppPaths paths;
  Preferences preferences;
  LocalSecretStore secrets;
  AppDatabase database;
  PreferenceStore settings;
};
