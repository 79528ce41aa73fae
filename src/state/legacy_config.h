#pragma once

#include "app_paths.h"
#include "ids.h"
#include "records/migration.h"

// Older versions kept profiles, override scripts and rules within the configuration, under text ids.

// The new id of each old one. Scripts, rules and profiles share it.
using LegacyIds = OrderedMap<QString, qint64>;

struct LegacyConversion {
  MigrationData data;  // its configMap is the configuration in the present layout
  LegacyIds ids;
  OrderedMap<QString, QString> scriptFiles;   // from path to content
  OrderedMap<QString, QString> profileFiles;  // from new path to old path
};

// Touches no file. Ids that were given before are used again, so that a conversion that was interrupted can be repeated
// without making anything twice. Throws FormatError for what isn't such a configuration.
LegacyConversion convertLegacyConfig(Json config, LegacyIds ids, IdGenerator &newIds, const AppPaths &paths);

// Puts the files in their places. A profile whose file is missing gets none, since the connection would take an empty
// one for the profile, but downloads a missing one.
void writeLegacyFiles(const LegacyConversion &conversion);
