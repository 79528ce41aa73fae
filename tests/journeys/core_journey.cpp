#include <signal.h>

#include <QTest>

#include "driven_program.h"
#include "read_file.h"

// The core comes with the program and goes with it, however either of them ends.
class CoreJourney : public QObject {
  Q_OBJECT
 private slots:
  void aKilledCoreIsNoticedAtOnce() {
    DrivenProgram program;
    program.start();
    const int core = readyCore(program);

    program.closeWindow();
    QTRY_VERIFY(!program.hasWindow());
    kill(core, SIGKILL);
    QTRY_COMPARE_WITH_TIMEOUT(program.count("core.crashed"), 1, 3000);
    program.clickInDock();
    QTRY_VERIFY(program.isShown("toast-message", "The proxy core is not running"));
    program.click("tarsil-mobile-theme");
    QCOMPARE(program.count("core.crashed"), 1);
  }

  void noCoreOutlivesAKilledProgram() {
    DrivenProgram program;
    program.start();
    const int core = readyCore(program);
    program.kill();
    QTRY_VERIFY(!isAlive(core));
  }

  void noCoreOutlivesTheExit() {
    DrivenProgram program;
    program.storeConfig({{"appSettingProps", {{"minimizeOnExit", false}}}});
    for (const bool ignoresSignals : {false, true}) {
      program.changeCore({{"process", {{"ignoreTerm", ignoresSignals}}}});
      program.start();
      const int core = readyCore(program);
      program.closeWindow();
      QCOMPARE(program.waitForEnd(), 0);
      QTRY_VERIFY(!isAlive(core));
    }
  }

 private:
  // The process that was last told to get ready.
  static int readyCore(DrivenProgram &program) {
    program.item("brand-name");
    int core = 0;
    const bool ready = QTest::qWaitFor(
        [&] {
          for (const QByteArray &line : program.outside("core-calls.jsonl").split('\n'))
            if (line.contains("initClash")) core = parseJson(line)["pid"].get<int>();
          return isAlive(core);
        },
        patience);
    return ready ? core : throw std::runtime_error("no core gets ready");
  }

  // One that has ended but that nobody has asked after has no command line any more.
  static bool isAlive(int process) {
    return !readFile(QStringLiteral("/proc/%1/cmdline").arg(process)).value_or("").isEmpty();
  }
};
QTEST_GUILESS_MAIN(CoreJourney)
#include "core_journey.moc"
