#include "waiting.h"

#include <QTest>

#include "app_log.h"
#include "result_of.h"
#include "serial_task_queue.h"
#include "shared_task.h"
#include "time_limit.h"

using namespace std::chrono_literals;

// All that most objects need to wait well.
struct Thermometer {
  std::function<QCoro::Task<int>()> measure;
  int shown = 0;

  QCoro::Task<> update() {
    const auto stillWanted = m_updates.begin();
    const int degrees = co_await withTimeLimit(m_measurement.run(measure), 5s);  // joins one that runs
    if (!stillWanted()) co_return;  // a newer update began, or the thermometer is gone
    shown = degrees;
  }

 private:
  SharedTask<int> m_measurement;
  StillWanted m_updates;
};

QCoro::Task<> fail(std::string message) {
  throw std::runtime_error(message);
  co_return;
}

QCoro::Task<> note(QStringList *notes, QString name, SharedResult<> until) {
  notes->append(name + " starts");
  co_await until.join();
  notes->append(name + " ends");
}

class WaitingTest : public QObject {
  Q_OBJECT
 private slots:
  void objectsWaitJoinAndDrop() {
    SharedResult<int> sensor;
    int measurements = 0;
    auto thermometer = std::make_unique<Thermometer>();
    thermometer->measure = [&] { return ++measurements, sensor.join(); };

    const auto first = thermometer->update();
    const auto second = thermometer->update();
    sensor.succeed(21);
    QTRY_COMPARE(thermometer->shown, 21);
    QCOMPARE(measurements, 1);

    sensor = {};
    const auto late = thermometer->update();
    thermometer.reset();
    sensor.succeed(22);
    QTRY_VERIFY(late.isReady());  // the sanitizer would tell if anybody touched the thermometer
  }

  void aTaskThatTakesTooLongEndsUnheard() {
    for (const bool succeeds : {true, false}) {
      SharedResult<> slow;
      QVERIFY_THROWS_EXCEPTION(TimedOut, resultOf(withTimeLimit(slow.join(), 1ms)));
      succeeds ? slow.succeed() : slow.fail(std::runtime_error("late"));
      QCoreApplication::processEvents();
    }
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(withTimeLimit(fail("early"), 5s)));
    QVERIFY_THROWS_EXCEPTION(TimedOut, resultOf(withTimeLimit(SharedResult<>().join(), -1ms)));  // no time was left
  }

  void everybodyWhoJoinedGetsTheFailure() {
    SharedResult<int> result;
    auto first = result.join();
    auto second = result.join();
    result.fail(std::runtime_error("no"));
    result.succeed(1);
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(std::move(first)));
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(std::move(second)));
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(result.join()));
  }

  void ofADetachedTaskOnlyAFailureIsLogged() {
    QStringList log;
    setLogSink([&](const Log &line) { log.append(line.payload); });
    const auto reset = qScopeGuard([] { setLogSink({}); });
    SharedTask<> task;
    detach(task.run([] { return fail("nobody wants to know"); }, [] { return false; }));
    detach(fail("GET https://a.b/s/0a1b?token=c"));
    QTRY_COMPARE(log, QStringList("[APP] a detached task failed: GET https://a.b"));
  }

  void aQueueRunsOneTaskAtATime() {
    QStringList notes;
    SharedResult<> a, b;
    auto queue = std::make_unique<SerialTaskQueue>();
    auto first = queue->run([&] { return note(&notes, "a", a); });
    auto failed = queue->run([] { return fail("b"); });
    auto last = queue->run([&] { return note(&notes, "c", b); });
    auto never = queue->run([&] { return note(&notes, "d", b); });

    QCOMPARE(notes, QStringList("a starts"));
    a.succeed();
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(std::move(failed)));
    QTRY_COMPARE(notes, (QStringList{"a starts", "a ends", "c starts"}));

    queue.reset();
    b.succeed();
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(std::move(never)));
    QCOMPARE(notes.last(), "c ends");
  }
};
QTEST_GUILESS_MAIN(WaitingTest)
#include "waiting_test.moc"
