#include "profile_list.h"

#include <QTest>

#include "../database/database_file.h"
#include "../foundation/result_of.h"
#include "shared_result.h"

class ProfileListTest : public QObject {
  Q_OBJECT
 private slots:
  void aTakenLabelGetsANumber_data() {
    QTest::addColumn<QString>("label");
    QTest::addColumn<QString>("stored");
    const auto row = [](const QString &label, const QString &stored) {
      QTest::newRow(qPrintable('"' + label + '"')) << label << stored;
    };
    row("Sub", "Sub(2)");
    row("Sub(1)", "Sub(2)");
    row("New(09)", "New(10)");
    row("Other ", "Other ");
    row(" ", "42(1)");
  }
  void aTakenLabelGetsANumber() {
    QFETCH(QString, label);
    const QList<Profile> profiles{{.id = 1, .label = "Sub"},
                                  {.id = 2, .label = "Sub(1)"},
                                  {.id = 3, .label = "42"},
                                  {.id = 4, .label = "New(09)"},
                                  {.id = 42, .label = label}};
    QTEST(uniqueProfileLabel(profiles, label, 42), "stored");
  }

  void aFailedWriteTakesBackThisEntryAlone() {
    const DatabaseFile file;
    LiveState state{SystemFacts()};
    AppDatabase database(file.paths());
    ProfileList list(state, database);
    for (const qint64 id : {1, 2}) resultOf(list.putProfile({.id = id, .label = QString::number(id)}));
    const QList<Profile> before = state.profilesProvider.read();
    QCOMPARE(before.first().id, 2);
    file.withConnection([](const QSqlDatabase &open) {
      execute(open, "CREATE TRIGGER full BEFORE UPDATE ON profiles BEGIN SELECT RAISE(ABORT, 'full'); END");
    });

    const SharedResult<> written(list.putProfile({.id = 1, .label = "new"}));
    state.profilesProvider.update([](QList<Profile> &profiles) { profiles.prepend({.id = 3}); });
    QCOMPARE(state.profilesProvider.read().last().label, "new");
    QVERIFY_THROWS_EXCEPTION(std::exception, resultOf(written.join()));
    QCOMPARE(state.profilesProvider.read(), QList<Profile>({{.id = 3}}) + before);
  }
};
QTEST_GUILESS_MAIN(ProfileListTest)
#include "profile_list_test.moc"
