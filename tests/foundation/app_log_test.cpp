#include "app_log.h"

#include <unistd.h>

#include <QTemporaryDir>
#include <QTemporaryFile>
#include <QTest>
#include <thread>

#include "event_log.h"

class AppLogTest : public QObject {
  Q_OBJECT
 private slots:
  void initTestCase() { qputenv("XDG_DATA_HOME", m_home.path().toUtf8()); }

  void linesReachConsoleListAndEventLog() {
    QList<Log> list;
    const QByteArray console = printed([&] {
      appLog("before the list");
      setLogSink([&](const Log &entry) { list.append(entry); });
      appLog("GET https://ann:pw@a.b/s/0a1b", LogLevel::warning);
      diagEvent("Auth Login");
      diagEvent("auth.login", {{"token", "0a1b"}});
    });
    QCOMPARE(console,
             "[APP] before the list\n[APP] GET https://a.b\n[DIAG] auth_login {}\n"
             "[DIAG] auth.login {\"token\":\"<redacted>\"}\n");
    QCOMPARE(list.size(), 3);
    QCOMPARE(list[0].payload, "[APP] GET https://a.b");
    QCOMPARE(list[0].logLevel, LogLevel::warning);
    QCOMPARE(list[1].payload, "[DIAG] auth_login {}");
    QCOMPARE(list[1].logLevel, LogLevel::info);
    const QStringList events = QCoro::waitFor(EventLog::shared().readAll()).split('\n', Qt::SkipEmptyParts);
    QCOMPARE(events.size(), 2);
    QVERIFY(events[1].endsWith(R"("event":"auth.login","fields":{"token":"<redacted>"}})"));
  }

  void theListIsFilledOnTheMainThread() {
    std::vector<std::thread::id> filledOn;
    setLogSink([&](const Log &) { filledOn.push_back(std::this_thread::get_id()); });
    printed([] { std::jthread([] { appLog("from a worker"); }); });
    QTRY_COMPARE(filledOn.size(), 1);
    QVERIFY(filledOn[0] == std::this_thread::get_id());
  }

  void aListThatFailsDisturbsNobody() {
    setLogSink([](const Log &) { throw std::runtime_error("full"); });
    QVERIFY(printed([] { appLog("x"); }).startsWith("[APP] x\n"));
  }

  void aListThatLogsItselfComesToAnEnd() {
    int lines = 0;
    setLogSink([&](const Log &) { appLog("line " + QString::number(++lines)); });
    const QByteArray console = printed([] {
      appLog("first");
      for (int i = 0; i < 9; ++i) QCoreApplication::processEvents();
    });
    QCOMPARE(console, "[APP] first\n[APP] line 1\n");
  }

  void cleanup() { setLogSink({}); }

 private:
  // What `action` writes to the console.
  static QByteArray printed(const std::function<void()> &action) {
    QTemporaryFile file;
    if (!file.open()) return {};
    const int console = dup(STDERR_FILENO);
    dup2(file.handle(), STDERR_FILENO);
    action();
    dup2(console, STDERR_FILENO);
    close(console);
    file.seek(0);
    return file.readAll();
  }

  QTemporaryDir m_home;
};
QTEST_GUILESS_MAIN(AppLogTest)
#include "app_log_test.moc"
