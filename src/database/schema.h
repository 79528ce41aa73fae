#pragma once

#include <QSqlDatabase>

// Gives the opened file the tables and columns of this version: creates them in a new file, upgrades a file that an
// older version wrote. That happens as a whole or, if it fails, not at all. Throws DatabaseError.
void bringUpToDate(const QSqlDatabase &database);
