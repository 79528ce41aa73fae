#include "ids.h"

#include <QTest>

using namespace std::chrono;

class IdsTest : public QObject {
  Q_OBJECT
 private slots:
  void idsHoldTheMillisecondAndGrow() {
    IdGenerator ids([&] { return m_now; });
    QCOMPARE(ids.nextId(), 4'198'400);
    QCOMPARE(ids.nextId(), 4'198'401);
    m_now += 1ms;
    QCOMPARE(ids.nextId(), 2 * (1 << 22) + 4096);
  }

  void aFullMillisecondIsWaitedFor() {
    int readings = 0;
    IdGenerator ids([&] { return ++readings > 4100 ? m_now + 1ms : m_now; });
    const qint64 first = ids.nextId();
    for (int i = 1; i < 4096; ++i) QCOMPARE(ids.nextId(), first + i);
    QCOMPARE(ids.nextId(), first + (1 << 22));
  }

  void aClockThatWentBackMakesNoId() {
    IdGenerator ids([&] { return m_now; });
    const qint64 first = ids.nextId();
    m_now -= 5ms;
    try {
      ids.nextId();
      QFAIL("it made one");
    } catch (const std::invalid_argument &failure) {
      QCOMPARE(failure.what(), "Clock moved backwards. Refusing to generate id for 5 milliseconds");
    }
    m_now += 5ms;
    QCOMPARE(ids.nextId(), first + 1);
  }

 private:
  system_clock::time_point m_now{1'704'067'200'001ms};
};
QTEST_GUILESS_MAIN(IdsTest)
#include "ids_test.moc"
