#include "keyed_timers.h"

#include <QTest>

using namespace std::chrono_literals;

class KeyedTimersTest : public QObject {
  Q_OBJECT
 private slots:
  void init() { m_ran.clear(); }

  void ofManyCallsTheDebouncerRunsTheLast() {
    Debouncer<> debouncer;
    debouncer.call("changeProxy", run("a"), 5ms);
    debouncer.call("changeProxy", run("b"), 10ms);
    debouncer.call("updateConfig", run("cancelled"), 5ms);
    debouncer.cancel("updateConfig");
    debouncer.call("checkIp", run("other key"), 15ms);
    QTRY_COMPARE(m_ran, (QStringList{"b", "other key"}));
  }

  void theThrottlerDropsWhatComesTooSoon() {
    Throttler<> throttler;
    QVERIFY(!throttler.call("requests", run("at once"), 5ms, true));
    QVERIFY(!throttler.call("logs", run("a"), 10ms));
    QVERIFY(throttler.call("requests", run("dropped"), 5ms));
    QVERIFY(throttler.call("logs", run("dropped"), 5ms));
    QCOMPARE(m_ran, QStringList("at once"));
    QTRY_COMPARE(m_ran, (QStringList{"at once", "a"}));

    QVERIFY(!throttler.call("logs", run("cancelled"), 5ms));
    throttler.cancel("logs");
    QVERIFY(!throttler.call("logs", run("b"), 10ms));
    QTRY_COMPARE(m_ran, (QStringList{"at once", "a", "b"}));
  }

  void anActionThatFailsDoesntBlockItsKey() {
    Throttler<> throttler;
    const auto fail = [] { throw std::runtime_error("no luck"); };
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, throttler.call("logs", fail, 1ms, true));
    QTest::qWait(20);
    QVERIFY(!throttler.call("logs", run("a"), 1ms));
  }

  void nothingRunsAfterTheEnd() {
    auto throttler = std::make_unique<Throttler<>>();
    throttler->call(
        "logs", [&] { throttler.reset(); }, 1ms);
    QTRY_VERIFY(!throttler);

    Debouncer<>().call("logs", run("orphan"), 1ms);
    QTest::qWait(5);
    QVERIFY(m_ran.isEmpty());
  }

 private:
  std::function<void()> run(QString name) {
    return [=, this] { m_ran.append(name); };
  }

  QStringList m_ran;
};
QTEST_GUILESS_MAIN(KeyedTimersTest)
#include "keyed_timers_test.moc"
