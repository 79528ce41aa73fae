#pragma once

#include <QThreadPool>

#include "app_paths.h"
#include "sql.h"
#include "worker.h"

// What a write changes and a query reads.
enum class Table { profiles = 1, scripts = 2, rules = 4, ruleLinks = 8, ruleAccounts = 16, proxyGroups = 32 };
Q_DECLARE_FLAGS(Tables, Table)
Q_DECLARE_OPERATORS_FOR_FLAGS(Tables)

// The file "database.sqlite" with profiles, override scripts, rules and proxy groups. The first call opens it. All work
// on it is done one after another on a thread of its own, so that the event loop never waits for the disk. The classes
// beside this one, such as ProfilesDao, hold the statements.
class AppDatabase : public QObject {
  Q_OBJECT
 public:
  explicit AppDatabase(const AppPaths &paths);
  ~AppDatabase() override;  // what was begun is finished first

  // Gives what the function makes of the opened database. It runs on the database's thread, so it returns finished
  // records and holds copies of all that it needs.
  template <class Function>
  QCoro::Task<std::invoke_result_t<Function, const QSqlDatabase &>> read(Function function) {
    const auto job = [=, this] { return function(open()); };
    return onWorker(job, &m_worker);
  }

  // The same in a transaction. Whoever watches one of the tables is told afterwards.
  template <class Function>
  QCoro::Task<std::invoke_result_t<Function, const QSqlDatabase &>> write(Tables tables, Function function) {
    const Write running(*this, tables);
    const auto transaction = [=](const QSqlDatabase &database) { return inTransaction(database, function); };
    co_return co_await read(transaction);
  }

  bool isWriting(Tables tables) const;
  // Ends when all that was begun has ended.
  QCoro::Task<> pendingWrites() {
    return onWorker([] {}, &m_worker);
  }

 signals:
  void writeBegan(Tables tables);
  void writeEnded(Tables tables);  // well or not

 private:
  class Write {
   public:
    Write(AppDatabase &database, Tables tables);
    ~Write();
    Q_DISABLE_COPY_MOVE(Write)

   private:
    QPointer<AppDatabase> m_database;
    Tables m_tables;
  };

  const QSqlDatabase &open();

  QString m_path;
  QThreadPool m_worker;
  QSqlDatabase m_connection;  // of the worker alone
  QList<Tables> m_writes;
};
