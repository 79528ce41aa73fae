#include "auto_refresh_page_state.h"

#include <QTest>

#include "busy_mark.h"
#include "failures.h"
#include "test_services.h"

class AutoRefreshPageStateTest : public QObject {
  Q_OBJECT

  struct Program : TestProgram {
    Program() {
      state.currentPageLabelProvider.set(PageLabel::orders);
      signIn("a@tarsil.test");
    }
    void signIn(const QString &email) {
      SignedInSession session{.endpoint = QUrl("https://a.test")};
      session.subscription.email = email;
      app.publishSession(session);
    }
    QCoro::Task<> load(Wanted wanted) {
      ++loads;
      co_await whileWanted(wanted, answer.join());
      ++shown;
    }

    int loads = 0, shown = 0, resets = 0;
    SharedResult<> answer;
    AutoRefreshPageState page{services,
                              PageLabel::orders,
                              {.load = [this](Wanted wanted) { return load(wanted); }, .reset = [this] { ++resets; }}};
  };

 private slots:
  void loadsAnewWhateverItsUserMissed() {
    Program program;
    QTRY_COMPARE(program.loads, 1);
    program.foreground.setWindowActive(false);
    program.answer.succeed();
    program.foreground.setWindowActive(true);
    QTRY_COMPARE(program.shown, 1);
    QCOMPARE(program.loads, 2);

    program.foreground.setWindowActive(false);
    program.foreground.setWindowActive(true);
    program.state.currentPageLabelProvider.set(PageLabel::dashboard);
    program.page.requestReload();
    QTest::qWait(20);
    QCOMPARE(program.loads, 2);
    program.state.currentPageLabelProvider.set(PageLabel::orders);
    QTRY_COMPARE(program.shown, 2);
  }

  void failsWithoutANetworkAndLoadsOnceThereIsOne() {
    Program program;
    program.foreground.setNetworkAvailable(false);
    QTRY_COMPARE(program.loads, 1);
    program.answer.succeed();
    QTRY_COMPARE(program.shown, 1);
    program.foreground.setNetworkAvailable(true);
    QTRY_COMPARE(program.loads, 2);
    program.foreground.setNetworkAvailable(true);
    QTest::qWait(20);
    QCOMPARE(program.loads, 2);
  }

  void triesAgainWhatFailedWhileSomebodyLooks() {
    TestProgram program;
    program.state.currentPageLabelProvider.set(PageLabel::orders);
    program.app.publishSession({.endpoint = QUrl("https://a.test")});
    std::unique_ptr<AutoRefreshPageState> page;
    QList<bool> loads;  // whether nobody asked for it
    const auto load = [&](Wanted) -> QCoro::Task<> {
      loads << page->isRetrying();
      if (loads.size() == 2) program.foreground.setWindowActive(false);
      if (loads.size() < 4) throw std::runtime_error("refused");
      if (loads.size() > 4) throw XboardAuthException(XboardAuthFailure::authenticationRejected, "signed out");
      co_return;
    };
    page = std::make_unique<AutoRefreshPageState>(
        program.services, PageLabel::orders,
        AutoRefreshPageState::Work{.load = load, .pause = std::chrono::milliseconds(5)});
    QTRY_COMPARE(loads.size(), 2);
    QTest::qWait(50);
    QCOMPARE(loads.size(), 2);
    program.foreground.setWindowActive(true);
    QTRY_COMPARE(loads.size(), 4);
    QTest::qWait(100);
    QCOMPARE(loads, QList({false, true, true, true}));
    page->requestReload();
    QTest::qWait(100);
    QCOMPARE(loads.size(), 5);
  }

  void forgetsAnotherAccount() {
    Program program;
    QTRY_COMPARE(program.loads, 1);
    program.resets = 0;
    program.signIn("a@tarsil.test");
    QCOMPARE(program.resets, 0);
    program.signIn("b@tarsil.test");
    QCOMPARE(program.resets, 1);
    program.answer.succeed();
    QTRY_COMPARE(program.loads, 2);
    QTRY_COMPARE(program.shown, 1);
    program.app.setOfflineMode(true);
    QCOMPARE(program.resets, 2);
  }

  void aButtonIsBusyUntilItsTaskEnds() {
    int changes = 0;
    BusyMark saving([&] { ++changes; });
    SharedResult<> answer;
    const auto task = saving.during({}, answer.join());
    QVERIFY(saving);
    answer.fail(std::runtime_error("refused"));
    QTRY_VERIFY(!saving);
    QCOMPARE(changes, 2);
  }
};

QTEST_GUILESS_MAIN(AutoRefreshPageStateTest)
#include "auto_refresh_page_state_test.moc"
