#include "database_error.h"

static DatabaseError::Code codeOf(const QSqlError &error) {
  using enum DatabaseError::Code;
  // The lowest byte of SQLite's result code tells the kind.
  switch (error.nativeErrorCode().toInt() & 0xff) {
    case 5:  // SQLITE_BUSY
    case 6:  // SQLITE_LOCKED
      return locked;
    case 11:  // SQLITE_CORRUPT
    case 26:  // SQLITE_NOTADB
      return damaged;
    case 13:  // SQLITE_FULL
      return diskFull;
    default:
      return failed;
  }
}

// The driver's own text says something only where SQLite wasn't even asked.
static QString messageOf(const QSqlError &error) {
  return error.databaseText().isEmpty() ? error.driverText() : error.databaseText();
}

DatabaseError::DatabaseError(const QSqlError &error) : DatabaseError(codeOf(error), messageOf(error)) {}
