#include "app_database.h"

#include <QTest>
#include <QTimer>

#include "../foundation/result_of.h"
#include "database_file.h"
#include "profiles_dao.h"
#include "rules_dao.h"

using Code = DatabaseError::Code;

template <class T>
static Code failureOf(QCoro::Task<T> task) {
  try {
    resultOf(std::move(task));
  } catch (const DatabaseError &error) {
    return error.code();
  }
  throw std::logic_error("there was no failure");
}

// What a watched list of profiles told, each time as "Home,Work".
class Heard : public QStringList {
 public:
  auto listener() {
    return [this](const Outcome<QList<Profile>> &profiles) {
      QStringList labels;
      for (const Profile &profile : profiles.get()) labels.append(profile.label);
      append(labels.join(','));
    };
  }
};

class AppDatabaseTest : public QObject {
  Q_OBJECT
 private slots:
  void aDamagedFileIsTold_data() {
    QTest::addColumn<bool>("isDatabase");
    QTest::newRow("no database") << false;
    QTest::newRow("overwritten in the middle") << true;
  }
  void aDamagedFileIsTold() {
    QFETCH(bool, isDatabase);
    const DatabaseFile file;
    if (isDatabase) {
      AppDatabase database(file.paths());
      QList<Profile> profiles;
      for (int i = 0; i < 1000; ++i) profiles.append({.id = i, .label = QString(100, 'x')});
      resultOf(ProfilesDao(database).replaceAll(profiles));
    }
    QFile raw(file.path());
    QVERIFY(raw.open(QFile::ReadWrite));
    raw.seek(raw.size() / 2);
    raw.write(QByteArray(10000, 'x'));
    raw.seek(0);
    const QByteArray before = raw.readAll();

    AppDatabase database(file.paths());
    QCOMPARE(failureOf(ProfilesDao(database).selectAllOrdered().read()), Code::damaged);
    raw.seek(0);
    QCOMPARE(raw.readAll(), before);
  }

  void aDamagedRowFailsTheWholeList_data() {
    QTest::addColumn<QString>("change");
    for (const char *change : {"overwrite_type = 'other'", "selected_map = '[]'", "selected_map = '{\"a\":1}'",
                               "selected_map = 'x'", "unfold_set = '{}'", "subscription_info = '{\"total\":\"1\"}'",
                               "last_update_date = 'noon'", "\"order\" = 99999999999", "label = x'00'"})
      QTest::newRow(change) << change;
  }
  void aDamagedRowFailsTheWholeList() {
    QFETCH(QString, change);
    const DatabaseFile file;
    AppDatabase database(file.paths());
    const ProfilesDao profiles(database);
    resultOf(profiles.replaceAll({{.id = 1}, {.id = 2}}));

    file.run("UPDATE profiles SET " + change + " WHERE id = 2");

    QCOMPARE(failureOf(profiles.selectAllOrdered().read()), Code::damaged);
  }

  void theEventLoopDoesntWaitForAFileThatAnotherProgramHolds() {
    const DatabaseFile file;
    file.withConnection([&](const QSqlDatabase &otherProgram) {
      execute(otherProgram, "BEGIN EXCLUSIVE");
      AppDatabase database(file.paths());
      int ticks = 0;
      QTimer timer;
      connect(&timer, &QTimer::timeout, this, [&] { ++ticks; });
      timer.start(10);

      QCOMPARE(failureOf(ProfilesDao(database).selectAllOrdered().read()), Code::locked);
      QVERIFY(ticks > 20);

      execute(otherProgram, "COMMIT");
      QVERIFY(resultOf(ProfilesDao(database).selectAllOrdered().read()).isEmpty());
    });
  }

  void aFullDiskKeepsWhatWasStored() {
    const DatabaseFile file;
    AppDatabase database(file.paths());
    const ProfilesDao profiles(database);
    resultOf(profiles.replaceAll({{.id = 1, .label = "Home"}}));
    const QStringList before = file.content();
    resultOf(database.read([](const QSqlDatabase &opened) { execute(opened, "PRAGMA max_page_count = 1"); }));

    QCOMPARE(failureOf(profiles.replaceAll({{.id = 2}, {.id = 3, .label = QString(100000, 'x')}})), Code::diskFull);
    QCOMPARE(file.content(), before);

    resultOf(profiles.replaceAll({{.id = 1, .label = "Work"}}));
    QCOMPARE(file.run("SELECT label FROM profiles"), QStringList("Work"));
  }

  void aWatchedQueryTellsEveryChange() {
    const DatabaseFile file;
    AppDatabase database(file.paths());
    const ProfilesDao profiles(database);
    Heard heard;
    auto owner = std::make_unique<QObject>();
    profiles.selectAllOrdered().watch(owner.get(), heard.listener());
    QTRY_COMPARE(heard, QStringList(""));

    resultOf(profiles.upsertProfile({.id = 1, .label = "Home"}));
    QTRY_COMPARE(heard, (QStringList{"", "Home"}));

    resultOf(RulesDao(database).putRule({.id = 5}, 1));  // no change of profiles
    owner.reset();
    resultOf(profiles.upsertProfile({.id = 1, .label = "Work"}));
    QTest::qWait(50);
    QCOMPARE(heard.size(), 2);
  }

  void aWatchedQueryIsSilentWhileItsTablesAreWritten() {
    const DatabaseFile file;
    AppDatabase database(file.paths());
    const ProfilesDao profiles(database);
    Heard heard;
    profiles.selectAllOrdered().watch(this, heard.listener());  // its first result is old before it arrives
    const auto first = profiles.upsertProfile({.id = 1, .label = "Home"});
    const auto second = profiles.upsertProfile({.id = 2, .label = "Work"});
    QTRY_COMPARE(heard, QStringList("Home,Work"));

    const auto fail = [](const QSqlDatabase &opened) { execute(opened, "DELETE FROM profiles; nonsense"); };
    QCOMPARE(failureOf(database.write(Table::profiles, fail)), Code::failed);
    QTRY_COMPARE(heard, (QStringList{"Home,Work", "Home,Work"}));
  }

  void whatWasBegunIsStoredAtTheEnd() {
    const DatabaseFile file;
    {
      AppDatabase database(file.paths());
      ProfilesDao(database).upsertProfile({.id = 1, .label = "Home"});
    }
    QCOMPARE(file.run("SELECT label FROM profiles"), QStringList("Home"));
    QTest::qWait(10);  // the write's task ends after its database; the sanitizer would tell if it touched it
  }
};
QTEST_GUILESS_MAIN(AppDatabaseTest)
#include "app_database_test.moc"
