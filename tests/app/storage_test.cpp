#include "storage.h"

#include <QElapsedTimer>
#include <QTest>

#include "../state/program_home.h"
#include "event_log.h"

using namespace std::chrono_literals;

class StorageTest : public QObject {
  Q_OBJECT
 private slots:
  void whatWasBegunIsOnTheDiskAtTheEnd() {
    const ProgramHome home;
    Storage storage(home.paths(), {});
    const auto slowInsert = [](const QSqlDatabase &database) {
      QThread::msleep(50);
      execute(database, "INSERT INTO icon_records VALUES ('a', 1)");
    };
    const auto insert = storage.database.write({}, slowInsert);
    const auto secret = storage.secrets.write("a", "1");
    EventLog::shared().record("app.exit");

    resultOf(storage.finishWrites(60s));

    QCOMPARE(home.run("SELECT url FROM icon_records"), QStringList("a"));
    QCOMPARE(QDir(home.file(".secure-storage")).entryList({"*.secret"}, QDir::Files).size(), 1);
    QVERIFY(readFile(AppPaths().homeDirectoryPath() + "/diagnostics/events.jsonl")->contains("app.exit"));
  }

  void whatHangsDoesntHoldUpTheEnd() {
    const ProgramHome home;
    Storage storage(home.paths(), {});
    const auto hang = storage.database.read([](const QSqlDatabase &) { QThread::sleep(2); });
    QElapsedTimer time;
    time.start();
    resultOf(storage.finishWrites(100ms));
    QVERIFY(time.elapsed() < 1500);
  }
};
QTEST_GUILESS_MAIN(StorageTest)
#include "storage_test.moc"
