#include <QTimer>

#include "../foundation/full_disk.h"
#include "login_keys.h"
#include "offline_cache.h"
#include "signed_in_program.h"

using namespace std::chrono_literals;

// Going on without the operator, and back.
class OfflineModeTest : public QObject {
  Q_OBJECT

  inline static const Json outage{{"refuse", {"a", "b"}}};

  static Json subscriptionAnswers(const Json &answers) {
    return {{"answers", {{"/api/v1/user/getSubscribe", answers}}}};
  }

  // Somebody of whom everything is written down.
  struct Customer : Start {
    explicit Customer(const SandboxBackend &sandbox) : Start(sandbox) {
      resultOf(session.login("classic@tarsil.test", password, stayIn));
      const auto isKept = [this] { return session.formProvider.read().offlineAvailable && isSaved(); };
      if (!QTest::qWaitFor(isKept)) qFatal("nothing is kept");
    }
  };

  static bool isOffline(const Start &start) {
    return start.session.stage() == Stage::home && start.state.offlineModeProvider.read() &&
           isOfflineSession(*start.present()) && start.nodes && start.nodes->value(0).name == "Tokyo";
  }
  static bool isOnline(const Start &start) {
    return start.session.stage() == Stage::home && !start.state.offlineModeProvider.read() &&
           !isOfflineSession(*start.present());
  }

 private slots:
  void goesOnForThreeDays_data() {
    QTest::addColumn<std::chrono::milliseconds>("later");
    QTest::addColumn<bool>("works");
    const std::chrono::milliseconds limit = 72h;
    QTest::newRow("to the last moment") << limit << true;
    QTest::newRow("no longer") << limit + 1ms << false;
    QTest::newRow("not with a clock that was set back") << std::chrono::milliseconds(-1h) << false;
  }
  void goesOnForThreeDays() {
    QFETCH(const std::chrono::milliseconds, later);
    QFETCH(const bool, works);
    const SandboxBackend sandbox;
    Customer customer(sandbox);
    sandbox.change(outage);
    QTRY_VERIFY(!isOpen(customer.host()));
    Start next(sandbox, customer, later);
    QCOMPARE(next.session.stage(), Stage::login);
    QCOMPARE(next.session.formProvider.read().offlineAvailable, works);
    resultOf(next.session.enterOfflineMode());
    QCOMPARE(isOffline(next), works);
    QCOMPARE(next.notice, works ? "automaticLoginUnavailable" : "offlineCacheUnavailable");

    // It lasts as long as what is remembered, and then the program signs in by itself.
    if (!works) return;
    QVERIFY(isOffline(Start(sandbox, next)));
    sandbox.change(Json::object());
    QVERIFY(isOffline(Start(sandbox, next)));
    QTRY_VERIFY(isOnline(Start(sandbox, next, 1ms)));
  }

  void theDaysCountFromTheLastAnswer() {
    const SandboxBackend sandbox;
    Customer customer(sandbox);
    customer.now += 48h;
    QVERIFY(resultOf(customer.session.refreshSubscriptionView()));
    sandbox.change(outage);
    QTRY_VERIFY(!isOpen(customer.host()));
    QVERIFY(Start(sandbox, customer, 48h).session.formProvider.read().offlineAvailable);
  }

  void goesOnAfterASignOutThatWasCalledOff() {
    const SandboxBackend sandbox;
    Customer customer(sandbox);
    resultOf(customer.session.enterOfflineMode());
    customer.isNetworkStuck = true;
    QVERIFY_THROWS_EXCEPTION(NetworkCleanupException, resultOf(customer.session.logout()));
    QVERIFY(isOffline(customer));
    QTRY_VERIFY(customer.session.formProvider.read().offlineAvailable);
    QVERIFY(isOffline(Start(sandbox, customer)));
  }

  void anEntryThatFailsChangesNothing_data() {
    QTest::addColumn<QString>("trouble");
    QTest::addColumn<QString>("notice");
    QTest::newRow("another account's profile") << "profile"
                                               << "offlineCacheUnavailable";
    QTest::newRow("nothing can be written") << "disk"
                                            << "保存本地配置失败：文件读写失败（PREF-IO，系统错误码 27）。";
    QTest::newRow("the backend tells more") << "refresh"
                                            << "";
    QTest::newRow("the same at the last moment") << "late refresh"
                                                 << "";
    QTest::newRow("signed out") << "logout"
                                << "";
  }
  void anEntryThatFailsChangesNothing() {
    QFETCH(const QString, trouble);
    const SandboxBackend sandbox;
    Customer customer(sandbox);
    customer.whoseProfile = [&]() -> QCoro::Task<bool> {
      if (trouble == "refresh") co_await customer.session.reloadSubscriptionInfo();
      if (trouble == "late refresh")
        QTimer::singleShot(0, &customer.app, [&] { customer.app.publishSession(*customer.present()); });
      if (trouble == "logout") co_await customer.session.logout();
      co_return trouble != "profile";
    };
    {
      const FullDisk disk(trouble == "disk" ? 100 : 0);
      const bool isTold = trouble == "profile" || trouble == "disk";
      QCOMPARE(resultOf(outcomeOf(customer.session.enterOfflineMode())).failure == nullptr, isTold);
    }
    QTEST(customer.notice, "notice");
    const bool isOut = trouble == "logout";
    QCOMPARE(isOnline(customer), !isOut);
    const Start next(sandbox, customer);
    QCOMPARE(isOnline(next), !isOut);
    QCOMPARE(next.session.stage(), isOut ? Stage::login : Stage::home);
  }

  void keepsTheNodesWhileNoOthersCome() {
    const SandboxBackend sandbox;
    Customer customer(sandbox);
    customer.nodes.reset();
    resultOf(customer.session.enterOfflineMode());
    QVERIFY(isOffline(customer));
  }

  void tellsOfAnExpiredPlan() {
    const SandboxBackend sandbox;
    Start start(sandbox);
    resultOf(start.session.login("expired@tarsil.test", password, {}));
    resultOf(start.session.enterOfflineMode());
    QCOMPARE(start.notice, "subscriptionPlanExpired");
  }

  void tellsThatThereIsNoLoginToReturnTo() {
    const SandboxBackend sandbox;
    Start start(sandbox);
    resultOf(start.session.login("classic@tarsil.test", password, {}));
    resultOf(start.session.enterOfflineMode());
    resultOf(start.session.tryRememberedLogin());
    QVERIFY(isOnline(start));

    resultOf(start.session.enterOfflineMode());
    Start next(sandbox, start);
    resultOf(next.session.tryRememberedLogin());
    QCOMPARE(next.notice, "loginWanted");
    QCOMPARE(next.session.stage(), Stage::login);
    resultOf(next.session.login("classic@tarsil.test", password, {}));
    QVERIFY(isOnline(next));
  }

  void comesBackWithOneClick() {
    const SandboxBackend sandbox;
    Customer customer(sandbox);
    resultOf(customer.session.enterOfflineMode());
    QVERIFY(isOffline(customer));

    sandbox.change(subscriptionAnswers({{"status", 503}}));
    resultOf(customer.session.tryRememberedLogin());
    QCOMPARE(customer.notice, "订阅信息接口暂时不可用");
    QVERIFY(isOffline(customer));

    sandbox.change(Json::object());
    customer.isSyncRefused = true;
    QTRY_VERIFY((resultOf(customer.session.tryRememberedLogin()), customer.notice == "no profile"));
    QVERIFY(isOffline(customer));
    QVERIFY(isOffline(Start(sandbox, customer)));

    customer.isSyncRefused = false;
    resultOf(customer.session.tryRememberedLogin());
    QVERIFY(isOnline(customer));
    QVERIFY(isOnline(Start(sandbox, customer)));
  }

  void asksForThePasswordIfItMust() {
    const SandboxBackend sandbox;
    Customer customer(sandbox);
    resultOf(customer.session.enterOfflineMode());
    sandbox.change(subscriptionAnswers({{"status", 401}, {"body", {{"message", "gone"}}}}));
    resultOf(customer.session.tryRememberedLogin());
    QCOMPARE(customer.session.stage(), Stage::login);
    QCOMPARE(customer.notice, "loginSessionExpired");
    // Nor does he get in without the operator, now or later.
    QVERIFY(!customer.session.formProvider.read().offlineAvailable);
    resultOf(customer.session.enterOfflineMode());
    QCOMPARE(customer.notice, "offlineCacheUnavailable");
    QCOMPARE(Start(sandbox, customer).session.stage(), Stage::login);
  }

  void endsWithWhatIsRemembered_data() {
    QTest::addColumn<QString>("end");
    for (const char *end : {"forgotten", "signing out"}) QTest::newRow(end);
  }
  void endsWithWhatIsRemembered() {
    const SandboxBackend sandbox;
    Customer customer(sandbox);
    const bool isSigningOut = QTest::currentDataTag() == QByteArray("signing out");
    if (isSigningOut) {
      // Killed while it waits for the gateway, or the user presses something else.
      const SharedResult<> out(customer.session.logout());
      QVERIFY(resultOf(outcomeOf(customer.session.enterOfflineMode())).failure);
      resultOf(customer.services.preferences.pendingWrites());
      QVERIFY(!customer.session.formProvider.read().offlineAvailable);
      resultOf(out.join());
    } else {
      customer.session.forgetRememberedLogin();
      QTRY_VERIFY(customer.home.preferences().contains("\"xboard.remember_me\":false"));
    }
    const Start next(sandbox, customer);
    QCOMPARE(next.session.stage(), Stage::login);
    QVERIFY(!next.session.formProvider.read().offlineAvailable);
  }

  // Or it would count towards the account's devices for good.
  void signingOutFreesTheDevice() {
    const SandboxBackend sandbox;
    Start start(sandbox);
    resultOf(start.session.login("secure@tarsil.test", password, stayIn));
    QTRY_VERIFY(start.session.formProvider.read().offlineAvailable && start.isSaved());
    resultOf(start.session.enterOfflineMode());
    QVERIFY(isOffline(start));
    resultOf(start.session.logout());
    QCOMPARE(sandbox.gatewayRequests().last().section(' ', 1), "revoke_device");
  }

  void neverBringsOlderDataBack() {
    const SandboxBackend sandbox;
    Customer customer(sandbox);
    const auto planOf = [](const Start &start) { return start.state.accountSubscriptionProvider.read()->planId; };
    const Json old{{"status", "success"},
                   {"data", {{"subscribe_url", "http://old.test/s"}, {"plan_id", 1}, {"plan", {{"id", 1}}}}}};
    Json purchase = subscriptionAnswers(Json::array({{{"delay", 500}, {"status", 200}, {"body", old}}}));
    purchase["accounts"] = {{"classic@tarsil.test", {{"plan_id", 2}}}};
    sandbox.change(purchase);

    const auto requests = sandbox.requests().size();
    const SharedResult<bool> slow(customer.session.reloadSubscriptionInfo());
    QTRY_VERIFY(sandbox.requests().size() > requests);
    QVERIFY(resultOf(customer.session.refreshSubscriptionForced()));
    QVERIFY(planOf(customer) == 2);
    QVERIFY(resultOf(slow.join()));
    QVERIFY(planOf(customer) == 2);

    // Nor does it bring him back online.
    sandbox.change(purchase);
    const SharedResult<bool> late(customer.session.reloadSubscriptionInfo());
    resultOf(customer.session.enterOfflineMode());
    QVERIFY(!resultOf(outcomeOf(late.join())).value.value_or(false));
    QVERIFY(isOffline(customer));
    QVERIFY(planOf(customer) == 2);
    QVERIFY(planOf(Start(sandbox, customer)) == 2);
  }
};
QTEST_MAIN(OfflineModeTest)
#include "offline_mode_test.moc"
