#pragma once

#include "app_database.h"
#include "records/migration.h"

// Takes over what older versions kept in their configuration: the scripts and rules that were stored before make room
// for it, profiles and the rules of accounts stay. Does nothing unless there is a profile, script, rule or link.
QCoro::Task<> saveAllProfileData(AppDatabase &database, MigrationData data);
