#include <sqlite3.h>

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <QSqlDriver>
#include <QTemporaryDir>

#include "profile_import.h"
#include "rules_dao.h"

// Stores a profile with 20,000 rules, reads the rules that apply to it, and has the sqlite3 shell run the same
// statements on the same file. The program may take three times as long. The files lie in the folder where this is
// started, which must not be one in memory.

static QCoro::Task<> storeRules(AppDatabase &database) {
  MigrationData data{.profiles = {{.id = 7, .label = "Home", .url = "https://a.example/subscription"}}};
  for (qint64 id = 1; id <= 20000; ++id) {
    data.rules.append({.id = id, .ruleAction = RuleAction::DOMAIN_SUFFIX, .ruleTarget = "Proxy"});
    data.rules.last().content = QStringLiteral("host-%1.example.com").arg(id);
    data.links.append({.profileId = 7, .ruleId = id, .scene = RuleScene::added});
  }
  return saveAllProfileData(database, data);
}

static QCoro::Task<> readRules(AppDatabase &database) {
  const QList<Rule> rules = co_await RulesDao(database).effectiveRules(7).read();
  if (rules.size() != 20000) qFatal("rules are missing");
}

static QCoro::Task<> onlyOpen(AppDatabase &database) {
  return database.read([](const QSqlDatabase &) {});
}

using Work = QCoro::Task<> (*)(AppDatabase &);

class Comparison {
 public:
  // `prepare` makes the file on which both begin.
  Comparison(Work prepare, Work work) : m_work(work) {
    runProgram(prepare);
    QFile::copy(m_file, m_start);
    recordStatements();
  }

  void print(const char *what) const {
    QList<double> program, shell;
    for (int round = 0; round < 15; ++round) {
      program.append(milliseconds([this] { runProgram(m_work); }));
      shell.append(milliseconds([this] { runShell(); }));
    }
    std::sort(program.begin(), program.end());
    std::sort(shell.begin(), shell.end());
    const double ours = program[7], theirs = shell[7];
    std::printf("%s: %.0f ms, sqlite3 %.0f ms, ratio %.2f\n", what, ours, theirs, ours / theirs);
  }

 private:
  double milliseconds(const std::function<void()> &run) const {
    QFile::remove(m_file);
    QFile::copy(m_start, m_file);
    QElapsedTimer timer;
    timer.start();
    run();
    return double(timer.nsecsElapsed()) / 1e6;
  }

  void runProgram(Work work) const {
    AppDatabase database(m_paths);
    QCoro::waitFor(work(database));
  }

  void runShell() const {
    QProcess shell;
    shell.setStandardInputFile(m_statements);
    shell.setStandardOutputFile(QProcess::nullDevice());
    shell.start("sqlite3", {"-bail", m_file});
    if (!shell.waitForFinished(-1) || shell.exitCode() != 0) qFatal("sqlite3 failed");
  }

  // Keeps what the program's work runs, with all values.
  void recordStatements() const {
    QFile statements(m_statements);
    if (!statements.open(QFile::WriteOnly)) qFatal("the folder can't be written");
    AppDatabase database(m_paths);
    QCoro::waitFor(database.read([&](const QSqlDatabase &opened) {
      const auto handle = *static_cast<sqlite3 *const *>(opened.driver()->handle().constData());
      sqlite3_trace_v2(handle, SQLITE_TRACE_STMT, &Comparison::writeStatement, &statements);
    }));
    QCoro::waitFor(m_work(database));
  }
  static int writeStatement(unsigned, void *file, void *statement, void *) {
    char *text = sqlite3_expanded_sql(static_cast<sqlite3_stmt *>(statement));
    static_cast<QFile *>(file)->write(QByteArray(text) + ";\n");
    sqlite3_free(text);
    return 0;
  }

  QTemporaryDir m_directory{"database_bench-XXXXXX"};
  AppPaths m_paths{m_directory.path()};
  QString m_file = m_directory.filePath("database.sqlite");
  QString m_start = m_directory.filePath("start.sqlite");
  QString m_statements = m_directory.filePath("statements.sql");
  Work m_work;
};

int main(int argc, char **argv) {
  const QCoreApplication app(argc, argv);
  Comparison(&onlyOpen, &storeRules).print("Storing 20,000 rules");
  Comparison(&storeRules, &readRules).print("Reading them");
}
