#include "shared_task.h"

#include <QTest>

#include "result_of.h"

using namespace std::chrono_literals;

// A backend whose answers the test gives by hand.
struct Backend {
  std::vector<SharedResult<int>> requests;
  std::vector<Wanted> wanted;

  auto ask() {
    return [this](Wanted stillWanted) {
      wanted.push_back(stillWanted);
      return requests.emplace_back().join();
    };
  }
};

class SharedTaskTest : public QObject {
  Q_OBJECT
 private slots:
  void init() { m_backend = {}; }

  void aFreshValueServesUntilItsTimeIsOver() {
    SharedTask<int> prices{{.freshFor = 60s, .now = [this] { return m_now; }}};
    const auto load = [&](bool force = false) { return prices.run(m_backend.ask(), {}, force); };

    auto first = load();
    m_backend.requests[0].succeed(5);
    QCOMPARE(resultOf(std::move(first)), 5);
    QCOMPARE(resultOf(load()), 5);

    auto forced = load(true);
    m_backend.requests[1].fail(std::runtime_error("down"));
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(std::move(forced)));
    QCOMPARE(resultOf(load()), 5);  // the failure took nothing away

    m_now -= 1s;
    QVERIFY(!prices.isFresh());  // a clock that was set back
    m_now += 61s;
    QVERIFY(!prices.isFresh());

    prices.keep(7);
    QCOMPARE(resultOf(load()), 7);
    QCOMPARE(m_backend.requests.size(), 2u);
  }

  void failuresInARowAreRepeatedLongerAndLonger() {
    SharedTask<int> news{{.backOff = {30s, 60s}, .now = [this] { return m_now; }}};
    for (const auto pause : {30s, 60s, 60s}) {
      auto failed = news.run(m_backend.ask());
      m_backend.requests.back().fail(std::runtime_error("down"));
      QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(std::move(failed)));

      m_now += pause - 1s;
      QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(news.run(m_backend.ask())));
      m_now += 1s;
      QVERIFY(!news.isFresh());
    }
    QCOMPARE(m_backend.requests.size(), 3u);
  }

  void aForcedCallAnswersAlsoThoseWhoWaitedBefore() {
    SharedTask<int> task;
    auto before = task.run(m_backend.ask());
    auto forced = task.run(m_backend.ask(), {}, true);
    auto joined = task.run(m_backend.ask());
    auto joinedToo = task.run(m_backend.ask(), {}, true);
    QCOMPARE(m_backend.requests.size(), 2u);
    QVERIFY(!m_backend.wanted[0]());
    QVERIFY(m_backend.wanted[1]());

    m_backend.requests[0].succeed(1);
    QCoreApplication::processEvents();
    QVERIFY(!before.isReady());
    m_backend.requests[1].succeed(2);
    for (auto *caller : {&before, &forced, &joined, &joinedToo}) QCOMPARE(resultOf(std::move(*caller)), 2);
  }

  void aTaskThatNobodyWantsIsNotJoined() {
    SharedTask<int> task;
    bool onPage = true;
    auto left = task.run(m_backend.ask(), [&] { return onPage; });
    onPage = false;
    QVERIFY(!m_backend.wanted[0]());
    onPage = true;
    QVERIFY(!m_backend.wanted[0]());  // it may have given up already

    auto back = task.run(m_backend.ask(), [&] { return onPage; });
    m_backend.requests[0].succeed(1);
    m_backend.requests[1].succeed(2);
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(std::move(left)));
    QCOMPARE(resultOf(std::move(back)), 2);
  }

  void whatIsLearnedElsewhereIsNewerThanWhatRuns() {
    SharedTask<int> traffic{{.freshFor = 60s}};
    auto before = traffic.run(m_backend.ask());
    traffic.keep(2);
    QVERIFY(!m_backend.wanted[0]());
    m_backend.requests[0].succeed(1);
    QCOMPARE(resultOf(std::move(before)), 2);
    QCOMPARE(resultOf(traffic.run(m_backend.ask())), 2);
  }

  void aResetDropsWhatRuns() {
    auto task = std::make_unique<SharedTask<int>>(SharedTask<int>::Rules{.freshFor = 60s, .backOff = {30s}});
    auto dropped = task->run(m_backend.ask());
    task->reset();
    m_backend.requests[0].succeed(1);
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(std::move(dropped)));
    QVERIFY(!task->isFresh());

    auto orphaned = task->run(m_backend.ask());
    task.reset();
    m_backend.requests[1].succeed(1);
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(std::move(orphaned)));
  }

 private:
  Backend m_backend;
  std::chrono::system_clock::time_point m_now = std::chrono::system_clock::now();
};
QTEST_GUILESS_MAIN(SharedTaskTest)
#include "shared_task_test.moc"
