#include "event_log.h"

#include <signal.h>
#include <sys/resource.h>

#include <QDir>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>
#include <thread>

using namespace std::chrono;

const system_clock::time_point morning{1'772'698'150'123'456us};  // 2026-03-05T08:09:10.123456Z

class EventLogTest : public QObject {
  Q_OBJECT
 private slots:
  void init() { m_home = std::make_unique<QTemporaryDir>(); }

  void writesOneJsonLineForEachEvent() {
    EventLog log(home(), [] { return morning; });
    log.record("Core Start", {{"token", "abc"}, {"ratio", qInf()}, {"text", "\xff"}});
    log.record("core.stopped");
    QString text = QCoro::waitFor(log.readAll());
    const QString session = text.section('"', 7, 7);
    QVERIFY(QRegularExpression("^[0-9a-f]{16}\\z").match(session).hasMatch());
    QCOMPARE(
        text.replace(session, "S"),
        R"({"timestamp":"2026-03-05T08:09:10.123456Z","session":"S","sequence":1,"event":"core_start",)"
        R"("fields":{"token":"<redacted>","ratio":null,"text":"�"}})"
        "\n"
        R"({"timestamp":"2026-03-05T08:09:10.123456Z","session":"S","sequence":2,"event":"core.stopped","fields":{}})"
        "\n");
    QCOMPARE(utcText(floor<milliseconds>(morning)), "2026-03-05T08:09:10.123Z");
  }

  void linesSurviveAKill() {
    for (int run = 0; run < 2; ++run) {
      QProcess recorder;
      recorder.start(QCoreApplication::applicationFilePath(), {"--record", m_home->path()});
      QVERIFY(recorder.waitForReadyRead());
      recorder.kill();
      QVERIFY(recorder.waitForFinished());
    }
    QVERIFY(QFile::exists(file(2)));
    QMap<QString, int> lastNumbers;
    for (const Json &event : events(manyFiles)) QCOMPARE(numberOf(event), ++lastNumbers[jsonToText(event["session"])]);
    QCOMPARE(lastNumbers.size(), 2);
    for (const int number : lastNumbers) QVERIFY(number >= recordedBeforeKill);
  }

  void aFullFileMakesRoomForTheNext() {
    EventLog measured(home(), [] { return morning; });
    measured.record("x");
    QCoro::waitFor(measured.pendingWrite());
    const qint64 lineLength = QFile(file(0)).size();
    QVERIFY(QFile::remove(file(0)));

    EventLog log(home(), [] { return morning; }, {.maxBytes = 2 * lineLength});
    for (int i = 0; i < 7; ++i) log.record("x");
    QCoro::waitFor(log.pendingWrite());
    QCOMPARE(numbersIn(file(0)), (QList<int>{7}));
    QCOMPARE(numbersIn(file(1)), (QList<int>{5, 6}));
    QCOMPARE(numbersIn(file(2)), (QList<int>{3, 4}));
    QVERIFY(!QFile::exists(file(3)));
  }

  void aFaultCostsOneLine_data() {
    QTest::addColumn<qint64>("maxBytes");
    QTest::addColumn<std::function<void()>>("breakIt");
    QTest::addColumn<std::function<void()>>("mendIt");
    const auto row = [](const char *name, qint64 maxBytes, std::function<void()> breakIt,
                        std::function<void()> mendIt) { QTest::newRow(name) << maxBytes << breakIt << mendIt; };
    row(
        "full disk", 100'000, [this] { limitFileSize(QFile(file(0)).size() + 10); },
        [] { limitFileSize(RLIM_INFINITY); });
    row(
        "no folder", 100'000,
        [this] {
          QVERIFY(QDir(m_home->path()).rename("diagnostics", "away"));
          write(m_home->filePath("diagnostics"), "in its place");
        },
        [this] {
          QVERIFY(QFile::remove(m_home->filePath("diagnostics")));
          QVERIFY(QDir(m_home->path()).rename("away", "diagnostics"));
        });
    row(
        "no way for the older file", 10,
        [this] {
          write(file(1), "{\"sequence\":0}\n");
          QVERIFY(QDir().mkpath(file(2) + "/folder"));
        },
        [this] { QVERIFY(QDir(file(2)).removeRecursively()); });
  }
  void aFaultCostsOneLine() {
    QFETCH(qint64, maxBytes);
    QFETCH(std::function<void()>, breakIt);
    QFETCH(std::function<void()>, mendIt);
    EventLog log(home(), &system_clock::now, {.maxBytes = maxBytes});
    const auto record = [&] {
      log.record("x");
      QCoro::waitFor(log.pendingWrite());
    };
    record();
    breakIt();
    record();
    mendIt();
    record();
    QList<int> numbers;
    for (const Json &event : events()) numbers.append(numberOf(event));
    numbers.removeOne(0);
    QCOMPARE(numbers, (QList<int>{1, 3}));
  }

  void halfALineStaysAlone() {
    QVERIFY(QDir().mkpath(m_home->filePath("diagnostics")));
    write(file(0), "{\"text\":\"\xe4");
    EventLog log(home(), [] { return morning; });
    log.record("x");
    const QStringList lines = QCoro::waitFor(log.readAll()).split('\n');
    QCOMPARE(lines[0], "{\"text\":\"�");
    QCOMPARE(numberOf(parseJson(lines[1].toUtf8())), 1);
  }

  void threadsShareOneOrder() {
    int ticks = 0;
    EventLog log(home(), [&] { return morning + microseconds(++ticks); });
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; ++i)
      threads.emplace_back([&] {
        for (int n = 0; n < 100; ++n) log.record("x");
      });
    threads.clear();
    QCoro::waitFor(log.pendingWrite());
    int number = 0;
    for (const Json &event : events()) {
      QCOMPARE(numberOf(event), ++number);
      QVERIFY(event["timestamp"] == utcText(morning + microseconds(number)).toStdString());
    }
    QCOMPARE(number, 400);
  }

 public:
  static constexpr EventLogLimits manyFiles{.maxBytes = 20'000, .keptFiles = 100};
  static constexpr int recordedBeforeKill = 500;

  // What the process does that is killed.
  static int recordUntilKilled(const QString &home) {
    EventLog log([home] { return home; }, &system_clock::now, manyFiles);
    for (int i = 0;; ++i) {
      log.record("x", {{"i", i}});
      if (i < recordedBeforeKill) continue;
      QCoro::waitFor(log.pendingWrite());
      puts("recorded");
      fflush(stdout);
    }
  }

 private:
  EventLog::Directory home() const {
    return [path = m_home->path()] { return path; };
  }
  QString file(int number) const {
    return m_home->filePath("diagnostics/events.jsonl") + (number > 0 ? '.' + QString::number(number) : QString());
  }
  static int numberOf(const Json &event) { return event["sequence"].get<int>(); }
  // Every line must be JSON.
  QList<Json> events(EventLogLimits limits = {}) const {
    EventLog log(home(), &system_clock::now, limits);
    QList<Json> events;
    for (const QString &line : QCoro::waitFor(log.readAll()).split('\n', Qt::SkipEmptyParts))
      events.append(parseJson(line.toUtf8()));
    return events;
  }
  static QList<int> numbersIn(const QString &path) {
    QFile file(path);
    QList<int> numbers;
    if (file.open(QFile::ReadOnly))
      while (!file.atEnd()) numbers.append(numberOf(parseJson(file.readLine())));
    return numbers;
  }
  static void write(const QString &path, const QByteArray &text) {
    QFile file(path);
    QVERIFY(file.open(QFile::WriteOnly));
    file.write(text);
  }
  static void limitFileSize(rlim_t bytes) {
    signal(SIGXFSZ, SIG_IGN);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    limit.rlim_cur = std::min(bytes, limit.rlim_max);
    setrlimit(RLIMIT_FSIZE, &limit);
  }

  std::unique_ptr<QTemporaryDir> m_home;
};

int main(int argc, char **argv) {
  QCoreApplication app(argc, argv);
  if (argc == 3 && app.arguments()[1] == "--record") return EventLogTest::recordUntilKilled(app.arguments()[2]);
  EventLogTest test;
  return QTest::qExec(&test, argc, argv);
}
#include "event_log_test.moc"
