#pragma once

#include <QSqlRecord>
#include <QTemporaryDir>

#include "app_database.h"

// A file for AppDatabase, which a test prepares and looks into with connections of its own.
class DatabaseFile {
 public:
  AppPaths paths() const { return AppPaths(m_directory.path()); }
  QString path() const { return m_directory.filePath("database.sqlite"); }

  // Runs statements that end with a semicolon and gives the rows of all, as "7|home|".
  QStringList run(const QString &statements) const {
    QStringList rows;
    withConnection([&](const QSqlDatabase &database) {
      for (const QString &statement : statements.split(';', Qt::SkipEmptyParts)) {
        if (statement.trimmed().isEmpty()) continue;
        QSqlQuery query = execute(database, statement);
        while (next(query)) rows.append(rowText(query));
      }
    });
    return rows;
  }

  // Everything in the file that can differ: version, schema and all rows.
  QStringList content() const {
    QString statements = "PRAGMA user_version; SELECT sql FROM sqlite_master WHERE sql IS NOT NULL ORDER BY name;";
    for (const QString &table : run("SELECT name FROM sqlite_master WHERE type = 'table' ORDER BY name"))
      statements += "SELECT * FROM " + table + " ORDER BY 1;";
    return run(statements);
  }

  template <class Use>
  void withConnection(Use use) const {
    const QString name = "test " + path();
    const auto remove = qScopeGuard([&] { QSqlDatabase::removeDatabase(name); });
    QSqlDatabase database = QSqlDatabase::addDatabase("QSQLITE", name);
    database.setDatabaseName(path());
    if (!database.open()) throw DatabaseError(database.lastError());
    execute(database, "PRAGMA synchronous = OFF");  // tests needn't survive a power cut
    use(std::as_const(database));
  }

 private:
  static QString rowText(const QSqlQuery &query) {
    QStringList values;
    for (int i = 0; i < query.record().count(); ++i) values.append(query.value(i).toString());
    return values.join('|');
  }

  QTemporaryDir m_directory;
};
