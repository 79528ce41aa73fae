#include "memory_poller.h"

#include "sandbox_core.h"

using namespace std::chrono_literals;

class MemoryPollerTest : public QObject {
  Q_OBJECT
 private slots:
  void whoLooksSeesTheMemoryOfBoth() {
    SandboxCore core;
    core.switchTo(
        R"({"answers":{"getMemory":[7000000000000]},"errors":{"getMemory":[null,{"code":"c","message":"m"}]}})");
    LiveState state{SystemFacts()};
    MemoryPoller memory(state, core.api, 10ms);
    resultOf(core.api.start());

    constexpr qint64 cores = 7'000'000'000'000;
    QList<qint64> seen;
    memory.memoryUsage.listen(&memory, [&](qint64, qint64 bytes) { seen.append(bytes); });
    memory.setActive(true);
    QVERIFY(seen.value(0) > 1'000'000 && seen[0] < cores);  // the program's own

    state.coreStatusProvider.set(CoreStatus::connected);
    QTRY_VERIFY(std::any_of(seen.begin(), seen.end(), [](qint64 bytes) { return bytes > cores; }));
    QTRY_VERIFY(seen.last() < cores);  // it goes on after a failure

    memory.setActive(false);
    QTest::qWait(50);
    const qsizetype calls = core.calls().size();
    QTest::qWait(50);
    QCOMPARE(core.calls().size(), calls);
  }
};
QTEST_GUILESS_MAIN(MemoryPollerTest)
#include "memory_poller_test.moc"
