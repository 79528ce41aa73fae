#include "app_database.h"

#include <QDir>

#include "schema.h"

AppDatabase::AppDatabase(const AppPaths &paths) : m_path(paths.homeDirectoryPath() + "/database.sqlite") {
  m_worker.setMaxThreadCount(1);
  m_worker.setExpiryTimeout(-1);  // a connection may only be used in the thread that made it
}

AppDatabase::~AppDatabase() {
  m_worker.start([this] {
    const QString name = std::exchange(m_connection, {}).connectionName();
    QSqlDatabase::removeDatabase(name);
  });
  m_worker.waitForDone();
}

const QSqlDatabase &AppDatabase::open() {
  if (m_connection.isOpen()) return m_connection;
  if (!m_connection.isValid()) {
    m_connection = QSqlDatabase::addDatabase("QSQLITE", QStringLiteral("AppDatabase %1").arg(quintptr(this)));
    m_connection.setDatabaseName(m_path);
    m_connection.setConnectOptions("QSQLITE_BUSY_TIMEOUT=2000");  // milliseconds
  }
  QDir().mkpath(QFileInfo(m_path).path());
  try {
    if (!m_connection.open()) throw DatabaseError(m_connection.lastError());
    bringUpToDate(m_connection);
  } catch (...) {
    m_connection.close();  // the next call tries again
    throw;
  }
  return m_connection;
}

bool AppDatabase::isWriting(Tables tables) const {
  return std::any_of(m_writes.begin(), m_writes.end(), [=](Tables written) { return bool(written & tables); });
}

AppDatabase::Write::Write(AppDatabase &database, Tables tables) : m_database(&database), m_tables(tables) {
  m_database->m_writes.append(tables);
  emit m_database->writeBegan(tables);
}

AppDatabase::Write::~Write() {
  if (!m_database) return;
  m_database->m_writes.removeOne(m_tables);
  emit m_database->writeEnded(m_tables);
}
