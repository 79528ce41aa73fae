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

    memory.setActive(true);
    QVERIFY(memory.memoryUsage.read() > 1'000'000);  // the program's own
    QVERIFY(memory.memoryUsage.read() < 7'000'000'000'000);

    state.coreStatusProvider.set(CoreStatus::connected);
    QTRY_VERIFY(memory.memoryUsage.read() > 7'000'000'000'000);
    QTRY_VERIFY(memory.memoryUsage.read() < 7'000'000'000'000);  // it goes on after a failure

    memory.setActive(false);
    QTest::qWait(50);
    const qsizetype calls = core.calls().size();
    QTest::qWait(50);
    QCOMPARE(core.calls().size(), calls);
  }
};
QTEST_GUILESS_MAIN(MemoryPollerTest)
#include "memory_poller_test.moc"
