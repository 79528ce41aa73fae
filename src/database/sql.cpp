#include "sql.h"

qint64 numberFromSql(const QVariant &value) {
  if (value.isNull() || value.typeId() != QMetaType::LongLong) throw FormatError("a number is expected");
  return value.toLongLong();
}

QString textFromSql(const QVariant &value) {
  if (value.isNull() || value.typeId() != QMetaType::QString) throw FormatError("a text is expected");
  return value.toString();
}

QSqlQuery prepare(const QSqlDatabase &database, const QString &statement) {
  QSqlQuery query(database);
  query.setForwardOnly(true);
  if (!query.prepare(statement)) throw DatabaseError(query.lastError());
  return query;
}

void execute(QSqlQuery &query) {
  if (!query.exec()) throw DatabaseError(query.lastError());
}

bool next(QSqlQuery &query) {
  if (query.next()) return true;
  if (query.lastError().isValid()) throw DatabaseError(query.lastError());
  return false;
}

SqlTransaction::SqlTransaction(const QSqlDatabase &database) : m_database(database) {
  execute(database, "BEGIN IMMEDIATE");
}

SqlTransaction::~SqlTransaction() {
  // After some failures, such as a full disk, SQLite has rolled back already, and this one fails.
  if (!m_committed) QSqlQuery(m_database).exec("ROLLBACK");
}

void SqlTransaction::commit() {
  execute(m_database, "COMMIT");
  m_committed = true;
}
