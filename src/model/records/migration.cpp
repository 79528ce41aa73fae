#include "migration.h"

PlainFields MigrationData::fields() {
  static const auto list =
      plainFields(Field{"configMap", &MigrationData::configMap}, Field{"rules", &MigrationData::rules},
                  Field{"scripts", &MigrationData::scripts}, Field{"profiles", &MigrationData::profiles},
                  Field{"links", &MigrationData::links}, Field{"proxyGroups", &MigrationData::proxyGroups});
  return list;
}

bool MigrationData::operator==(const MigrationData &) const = default;
