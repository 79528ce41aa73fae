#include "launch_at_login.h"
#include "app_state.h"

#include "../state/program_start.h"
#include "failures.h"
#include "replace_file.h"
#include "system_action_notifier.h"

#include <QTest>

class LaunchAtLoginTest : public QObject {
  Q_OBJECT
 private slots:
  void theLoginItemNamesTheProgram() {
    const QTemporaryDir home;
    const QString program = home.filePath("A & B <ä>"), moved = home.filePath("Tarsil");
    replaceFile(program, "");
    const auto item = launchAgent(home.path(), program);
    QVERIFY(!item.isEnabled());
    item.setEnabled(true);
    QVERIFY(item.isEnabled());
    QVERIFY(!launchAgent(home.path(), moved).isEnabled());

    QVERIFY(QFile::rename(program, moved));
    QVERIFY(launchAgent(home.path(), moved).isEnabled());
    QVERIFY(!launchAgent(home.path(), "/elsewhere/Tarsil").isEnabled());
    item.setEnabled(false);
    item.setEnabled(false);
    QVERIFY(!item.isEnabled());

    const auto download = launchAgent(home.path(), "/private/var/folders/x/AppTranslocation/3F/d/Tarsil");
    QVERIFY_THROWS_EXCEPTION(AutoLaunchException, download.setEnabled(true));
    QVERIFY(!download.isEnabled());
  }

  // Each step may fail; the switch then shows what the system has, and so does the file.
  void aChangeIsMadeWholeOrNotAtAll_data() {
    QTest::addColumn<QString>("fault");
    QTest::addColumn<QString>("code");
    QTest::addColumn<bool>("isOn");
    QTest::newRow("none") << ""
                          << "" << true;
    QTest::newRow("read") << "read"
                          << "readFailed" << false;
    QTest::newRow("refuse") << "refuse"
                            << "changeFailed" << false;
    QTest::newRow("lie") << "lie"
                         << "verificationFailed" << false;
    QTest::newRow("full disk") << "disk"
                               << "persistenceFailed" << false;
    QTest::newRow("full disk, and it stays") << "disk, stay"
                                             << "rollbackFailed" << true;
  }
  void aChangeIsMadeWholeOrNotAtAll() {
    QFETCH(QString, fault);
    const ProgramHome home;
    bool isDiskFull = false;
    ProgramStart start(home, [&](const QString &path, const QByteArray &bytes) {
      if (isDiskFull) throw std::runtime_error("no space left");
      replaceFile(path, bytes);
    });
    AppState state{start.load()};
    isDiskFull = fault.startsWith("disk");
    bool isOn = false;
    SystemActionNotifier system(state, start.store,
                                {.isEnabled =
                                     [&] {
                                       if (fault == "read") throw std::runtime_error("unreadable");
                                       return isOn;
                                     },
                                 .setEnabled =
                                     [&](bool enabled) {
                                       if (fault == "refuse") throw std::runtime_error("refused");
                                       if (fault != "lie" && (enabled || !fault.endsWith("stay"))) isOn = enabled;
                                     }});
    QString code;
    try {
      resultOf(system.setLaunchAtLogin(true));
    } catch (const AutoLaunchException &failure) {
      code = failure.code();
    }
    QTEST(code, "code");
    QTEST(isOn, "isOn");
    QCOMPARE(state.appSettingProvider.read().autoLaunch, isOn);
    QCOMPARE(ProgramStart(home).load().appSettingProps.autoLaunch, isOn && fault.isEmpty());
  }
};
QTEST_GUILESS_MAIN(LaunchAtLoginTest)
#include "launch_at_login_test.moc"
