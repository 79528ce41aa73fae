#include "config_saver.h"

#include <QSignalSpy>
#include <QTest>

#include "program_start.h"

class ConfigSaverTest : public QObject {
  Q_OBJECT
 private slots:
  void severalChangesMakeOneWrite() {
    const ProgramHome home;
    int writes = 0;
    ProgramStart start(home, counting(writes));
    SettingsState settings;
    ConfigSaver saver(settings, start.store);

    settings.overrideDnsProvider.set(false);  // is no change
    QTest::qWait(700);
    QCOMPARE(writes, 0);

    settings.overrideDnsProvider.set(true);
    QTest::qWait(200);
    settings.themeSettingProvider.update([](ThemeProps &theme) { theme.pureBlack = true; });
    QTest::qWait(200);
    QElapsedTimer time;
    time.start();
    settings.excludeSSIDsProvider.set({"Cafe"});
    QTRY_COMPARE(writes, 1);
    QVERIFY2(time.elapsed() >= 500, qPrintable(QString::number(time.elapsed())));

    resultOf(saver.flush());
    QCOMPARE(writes, 1);
    const Config stored = ProgramStart(home).load();
    QVERIFY(stored.overrideDns && stored.themeProps.pureBlack);
    QCOMPARE(stored.excludeSSIDs, QStringList("Cafe"));
  }

  void aWindowThatIsDraggedKeepsNoSettingFromBeingSaved() {
    const ProgramHome home;
    int writes = 0;
    ProgramStart start(home, counting(writes));
    SettingsState settings;
    ConfigSaver saver(settings, start.store);
    QElapsedTimer time;
    time.start();
    while (writes == 0 && time.elapsed() < 10'000) {
      settings.windowSettingProvider.update([](WindowProps &window) { ++window.width; });
      QTest::qWait(50);
    }
    QVERIFY2(time.elapsed() < 5'000, qPrintable(QString::number(time.elapsed())));
  }

  void aSaveThatFailsIsToldOnceAndTriedAgain() {
    const ProgramHome home;
    std::atomic<int> refused = 0;
    std::atomic<bool> full = true;
    ProgramStart start(home, [&](const QString &path, const QByteArray &bytes) {
      if (!full) return replaceFile(path, bytes);
      ++refused;
      throw std::system_error(ENOSPC, std::generic_category());
    });
    SettingsState settings;
    ConfigSaver saver(settings, start.store, std::chrono::milliseconds(10));
    QSignalSpy told(&saver, &ConfigSaver::saveFailed);

    settings.overrideDnsProvider.set(true);
    QTRY_VERIFY(refused > 3);
    QCOMPARE(told.size(), 1);
    QVERIFY(told[0][0].toString().contains("PREF-DISK"));

    full = false;
    QTRY_VERIFY(home.preferences().contains("overrideDns"));
  }

  void quittingWritesWhatJustChanged() {
    const ProgramHome home;
    ProgramStart start(home);
    SettingsState settings{start.load()};
    ConfigSaver saver(settings, start.store);
    settings.overrideDnsProvider.set(true);
    const QCoro::Task<> other = start.preferences.write("xboard.remember_me", true);

    resultOf(saver.flush());

    QVERIFY(ProgramStart(home).load().overrideDns);
    QCOMPARE(Preferences(home.paths()).read<bool>("xboard.remember_me"), true);
  }

  void quittingWritesWhatWasChangedBackDuringASave() {
    const ProgramHome home;
    ProgramStart start(home);
    SettingsState settings{start.load()};
    ConfigSaver saver(settings, start.store);
    settings.overrideDnsProvider.set(true);
    const QCoro::Task<> running = saver.persistCurrentConfig();
    settings.overrideDnsProvider.set(false);

    resultOf(saver.flush());

    QVERIFY(!ProgramStart(home).load().overrideDns);
  }

  void quittingRepeatsASaveThatFailed() {
    const ProgramHome home;
    bool full = true;
    ProgramStart start(home, [&](const QString &path, const QByteArray &bytes) {
      if (full) throw std::system_error(ENOSPC, std::generic_category());
      replaceFile(path, bytes);
    });
    SettingsState settings;
    ConfigSaver saver(settings, start.store);
    settings.overrideDnsProvider.set(true);
    QVERIFY_THROWS_EXCEPTION(PreferenceStorageException, resultOf(saver.persistCurrentConfig()));

    full = false;
    resultOf(saver.flush());

    QVERIFY(ProgramStart(home).load().overrideDns);
  }

 private:
  static Preferences::WriteFile counting(int &writes) {
    return [&](const QString &path, const QByteArray &bytes) {
      ++writes;
      replaceFile(path, bytes);
    };
  }
};
QTEST_GUILESS_MAIN(ConfigSaverTest)
#include "config_saver_test.moc"
