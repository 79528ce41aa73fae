#include "command_runner.h"

#include <QTemporaryDir>
#include <QTest>

#include "result_of.h"
#include "time_limit.h"

using namespace std::chrono_literals;

OsCommand shell(const QString &script) { return {"/bin/sh", "-c", script}; }

class CommandRunnerTest : public QObject {
  Q_OBJECT
 private slots:
  void toolsReadAndWriteMuch() {
    const QByteArray text = QByteArray("ä€\n").repeated(200'000);  // more than any pipe holds
    const auto result = resultOf(m_runner.run(shell("cat; echo no >&2; exit 3").reading(text)));
    QCOMPARE(result.exitCode, 3);
    QCOMPARE(result.standardOutput, QString(text));
    QCOMPARE(result.standardError, "no\n");
  }

  void aSequenceStopsAtTheFirstFailure_data() {
    QTest::addColumn<QList<OsCommand>>("commands");
    QTest::addColumn<QString>("outcome");
    const OsCommand works = shell("echo $$");
    QTest::newRow("all work") << QList{works, works} << "ok, command 1, exit 0";
    QTest::newRow("exit code") << QList{works, shell("exit 1"), works} << "failed, command 1, exit 1";
    QTest::newRow("missing") << QList<OsCommand>{{"/no/such/tool"}, works}
                             << "failed, command 0, error 2: No such file or directory";
    QTest::newRow("forbidden") << QList<OsCommand>{works, {"/etc/passwd"}}
                               << "failed, command 1, error 13: Permission denied";
    QTest::newRow("hangs") << QList{shell("exec sleep 60").within(20ms), works} << "failed, command 0, timed out";
    QTest::newRow("empty") << QList<OsCommand>() << "failed, no command";
  }
  void aSequenceStopsAtTheFirstFailure() {
    QFETCH(QList<OsCommand>, commands);
    const CommandOutcome outcome = resultOf(m_runner.runAll(commands));

    QString text = outcome.ok ? "ok" : "failed";
    text += outcome.command ? QString(", command %1").arg(outcome.position) : ", no command";
    if (outcome.result) text += QString(", exit %1").arg(outcome.result->exitCode);
    if (const auto &failure = outcome.startFailure)
      text += QString(", error %1: %2").arg(failure->osError).arg(failure->what());
    if (outcome.timedOut) text += ", timed out";
    QTEST(text, "outcome");
  }

  void elsewhereThanOnAMacToolsComeFromTheirDirectory() {
#ifdef Q_OS_MACOS
    QSKIP("a Mac has the real tools");
#endif
    QTemporaryDir tools;
    QVERIFY(QFile::link("/bin/echo", tools.filePath("networksetup")));
    const CommandRunner runner(tools.path());
    QCOMPARE(resultOf(runner.run({"/usr/sbin/networksetup", "-getdnsservers", "Wi-Fi"})).standardOutput,
             "-getdnsservers Wi-Fi\n");
  }

  void aProcessIsAskedToEnd() {
    ChildProcess obedient("/bin/sleep", {"60"});
    resultOf(obedient.started());
    QVERIFY(resultOf(obedient.terminate()));
    QVERIFY(resultOf(obedient.terminate()));

    ChildProcess stubborn("/bin/sh", {"-c", "trap '' TERM; echo ready; while :; do sleep 0.01; done"});
    QTRY_VERIFY(stubborn->bytesAvailable() > 0);
    QVERIFY(!resultOf(stubborn.terminate(20ms)));
    QCOMPARE(stubborn->state(), QProcess::Running);
  }

 private:
  const CommandRunner m_runner;
};
QTEST_GUILESS_MAIN(CommandRunnerTest)
#include "command_runner_test.moc"
