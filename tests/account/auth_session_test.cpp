#include "auth_session_controller.h"

#include <QDirIterator>

#include "../foundation/full_disk.h"
#include "event_log.h"
#include "signed_in_program.h"
#include "time_limit.h"

using namespace std::chrono_literals;

class AuthSessionTest : public QObject {
  Q_OBJECT
 private slots:
  void staysSignedInUntilTheUserSignsOut_data() {
    QTest::addColumn<QString>("email");
    QTest::newRow("device signs") << "secure@tarsil.test";
    QTest::newRow("plain") << "classic@tarsil.test";
  }
  void staysSignedInUntilTheUserSignsOut() {
    QFETCH(const QString, email);
    const SandboxBackend sandbox;
    Start first(sandbox);
    resultOf(first.session.login(' ' + email, password, stayIn));
    QCOMPARE(first.session.stage(), Stage::home);
    QCOMPARE(first.present()->subscription.email, email);
    QTRY_COMPARE(first.session.formProvider.read().sessionEmail, email);  // it's written down

    Start second(sandbox, first);
    QCOMPARE(second.session.stage(), Stage::home);
    QCOMPARE(second.present()->authData, first.present()->authData);
    resultOf(second.session.logout());
    QCOMPARE(second.session.stage(), Stage::login);
    QCOMPARE(second.present(), std::nullopt);
    QCOMPARE(sandbox.gatewayRequests().last().contains("revoke_device"), email.startsWith("secure"));

    const Start third(sandbox, second);
    QCOMPARE(third.session.stage(), Stage::login);
    QCOMPARE(third.session.formProvider.read(), (LoginForm{{email, password}, {.rememberMe = true}}));
    QCOMPARE(third.notice, "");
  }

  void getsInWithoutThePasswordWhileTheSessionIsSaved() {
    const SandboxBackend sandbox;
    Start first(sandbox);
    resultOf(first.session.login("classic@tarsil.test", password, {.rememberMe = true}));
    QTRY_VERIFY(first.isSaved());

    Start second(sandbox, first);
    QCOMPARE(second.session.stage(), Stage::login);
    resultOf(second.session.rememberedLogin("Classic@tarsil.test", stayIn));
    QCOMPARE(second.session.stage(), Stage::home);
    QTRY_VERIFY(second.session.formProvider.read().choices.autoLogin);
    QCOMPARE(second.session.formProvider.read().prefill.password, password);
  }

  void tellsWhyNobodyGetsIn_data() {
    using enum XboardAuthFailure;
    QTest::addColumn<QString>("email");
    QTest::addColumn<Json>("trouble");
    QTest::addColumn<XboardAuthFailure>("kind");
    QTest::addColumn<QString>("text");
    const auto answer = [](const char *place, const Json &action) { return Json{{"answers", {{place, action}}}}; };
    const char *login = "/api/v1/passport/auth/login", *subscription = "/api/v1/user/getSubscribe";
    const QString secure = "secure@tarsil.test", classic = "classic@tarsil.test";
    const Json refusal{{"message", "The server's words"}};

    QTest::newRow("unknown") << "nobody@tarsil.test" << Json::object() << authenticationRejected << "邮箱或密码错误";
    QTest::newRow("blocked address, gateway") << secure << answer("op:login_device", {{"error", "ip_blocked"}})
                                              << secureServiceRejected << "当前登录 IP 已被限制，请联系客服";
    QTest::newRow("a host that lies") << secure << answer("op:login_device", {{"tamper", "ciphertext"}})
                                      << secureProtocolRejected << "安全登录响应校验失败，请重试或导出日志";
    QTest::newRow("a hotel's page") << secure << answer("op:login_device", {{"status", 200}, {"body", "<html>"}})
                                    << unavailable << "apiFailureSignIn";
    QTest::newRow("blocked address") << classic << answer(login, {{"status", 400}, {"body", refusal}})
                                     << authenticationRejected << "The server's words";
    QTest::newRow("too many tries") << classic << answer(login, {{"status", 429}, {"body", Json::object()}})
                                    << rateLimited << "登录尝试过于频繁，请稍后再试";
    QTest::newRow("401 without a word") << classic << answer(login, {{"status", 401}, {"body", Json::object()}})
                                        << unavailable << "API 节点暂时不可用";
    QTest::newRow("no authorisation") << classic
                                      << answer(login, {{"status", 200}, {"body", {{"data", {{"token", "t"}}}}}})
                                      << invalidResponse << "登录成功响应缺少授权信息";
    QTest::newRow("no subscription") << classic << answer(subscription, {{"status", 402}, {"body", refusal}})
                                     << subscriptionRejected << "The server's words";
    QTest::newRow("no network") << secure << Json{{"refuse", {"a", "b"}}} << unavailable
                                << "安全订阅服务暂时不可用，请稍后重试";
  }
  void tellsWhyNobodyGetsIn() {
    QFETCH(const QString, email);
    QFETCH(const Json, trouble);
    QFETCH(const XboardAuthFailure, kind);
    const SandboxBackend sandbox;
    sandbox.change(trouble);
    Start start(sandbox);
    if (trouble.contains("refuse")) QTRY_VERIFY(!isOpen(start.host()));
    try {
      resultOf(start.session.login(email, password, stayIn));
      QFAIL("he got in");
    } catch (const XboardAuthException &failure) {
      QCOMPARE(failure.kind, kind);
      QTEST(failure.userMessage, "text");
      QCOMPARE(failure.request.networkFailure.has_value(), kind == XboardAuthFailure::unavailable);
    }
    QCOMPARE(start.present(), std::nullopt);
    QCOMPARE(start.session.formProvider.read(), LoginForm());
  }

  void keepsTheSavedSessionThroughAnOutage() {
    const SandboxBackend sandbox;
    Start first(sandbox);
    first.signInForGood("classic@tarsil.test");

    sandbox.change({{"answers", {{"/api/v1/user/getSubscribe", {{"status", 503}}}}}});
    QCOMPARE(Start(sandbox, first).notice, "订阅信息接口暂时不可用");
    sandbox.change({{"refuse", {"a", "b"}}});
    QTRY_VERIFY(!isOpen(first.host()));
    const Start last(sandbox, first);
    QCOMPARE(last.notice, "automaticLoginUnavailable");
    QCOMPARE(last.session.stage(), Stage::login);
    QVERIFY(last.session.formProvider.read().choices.autoLogin);
  }

  void waitsForTheNetworkAfterTheMacHasStarted() {
    const SandboxBackend sandbox;
    Start first(sandbox);
    first.signInForGood("classic@tarsil.test");

    sandbox.change({{"refuse", {"a", "b"}}});
    QTRY_VERIFY(!isOpen(first.host()));
    Start second(sandbox, first.disk);
    second.foreground.setNetworkAvailable(false);
    const SharedResult<> begun(second.session.begin());
    QTRY_COMPARE(second.notice, "noNetwork");
    QCOMPARE(second.session.stage(), Stage::loading);
    second.foreground.setNetworkAvailable(true);
    sandbox.change(Json::object());
    resultOf(begun.join());
    QCOMPARE(second.session.stage(), Stage::home);
  }

  void signsInOnceANetworkComesThatTookTooLong() {
    const SandboxBackend sandbox;
    Start first(sandbox);
    first.signInForGood("classic@tarsil.test");

    sandbox.change({{"refuse", {"a", "b"}}});
    QTRY_VERIFY(!isOpen(first.host()));
    Start second(sandbox, first.disk);
    // Or the test would have to wait as long as the program does.
    connect(&second.session, &AuthSessionController::stageChanged, &second.foreground,
            [&second] { second.foreground.setNetworkAvailable(second.session.stage() != Stage::login); });
    const SharedResult<> begun(second.session.begin());
    QTRY_COMPARE_WITH_TIMEOUT(second.notice, "automaticLoginUnavailable", 10000);
    QCOMPARE(second.session.stage(), Stage::login);
    sandbox.change(Json::object());
    second.foreground.setNetworkAvailable(true);
    QTRY_COMPARE(second.session.stage(), Stage::home);
  }

  void signsInOnceTheInternetComesUnlessHeIsTyping() {
    const SandboxBackend sandbox;
    Start first(sandbox);
    first.signInForGood("classic@tarsil.test");

    sandbox.change({{"refuse", {"a", "b"}}});
    QTRY_VERIFY(!isOpen(first.host()));
    Start typing(sandbox, first), left(sandbox, first);
    typing.session.endAutomaticLogin();
    sandbox.change(Json::object());
    QTRY_COMPARE(left.session.stage(), Stage::home);
    QCOMPARE(typing.session.stage(), Stage::login);
  }

  void waitsForANetworkThatCarriesNothingYet() {
    const SandboxBackend sandbox;
    Start first(sandbox);
    first.signInForGood("classic@tarsil.test");
    sandbox.change({{"answers", {{"/api/v1/user/getSubscribe", Json(4, Json{{"drop", "before"}})}}}});
    QCOMPARE(Start(sandbox, first).session.stage(), Stage::home);
  }

  void namesAWrongClock() {
    const SandboxBackend sandbox;
    Start first(sandbox);
    first.signInForGood("secure@tarsil.test");
    sandbox.change({{"answers", {{"op:get_summary", {{"error", "request_expired"}}}}}});
    const Start second(sandbox, first);
    QCOMPARE(second.notice, "本机时间与服务器时间偏差过大，请校准系统时间后重试");
  }

  void learnsOfAPaymentWhenHeConnects() {
    const SandboxBackend sandbox;
    sandbox.change({{"accounts", {{"classic@tarsil.test", {{"expired_at", 1}}}}}});
    Start start(sandbox);
    resultOf(start.session.login("classic@tarsil.test", password, {}));
    QCOMPARE(start.present()->subscription.expiredAt, 1);

    // What it knew before may be untrue by now.
    sandbox.change({{"refuse", {"a", "b"}}});
    QTRY_VERIFY(!isOpen(start.host()));
    resultOf(start.session.findProfile());
    QCOMPARE(start.notice, "subscriptionImportFailed");

    sandbox.change(Json::object());
    QTRY_VERIFY(isOpen(start.host()));
    resultOf(start.session.findProfile());
    QVERIFY(start.present()->subscription.expiredAt != 1);
  }

  void connectsByThePlanOfTheAccountOnlyWhileThatLasts() {
    const SandboxBackend sandbox;
    const Json expired{{"accounts", {{"classic@tarsil.test", {{"expired_at", 1}}}}}};
    sandbox.change(expired);
    Start start(sandbox);
    resultOf(start.session.login("classic@tarsil.test", password, {}));
    start.state.profilesProvider.set({{.id = 1}});
    start.state.currentProfileIdProvider.set(1);
    QVERIFY(!resultOf(start.session.findProfile()));

    sandbox.change({{"refuse", {"a", "b"}}});
    QTRY_VERIFY(!isOpen(start.host()));
    QVERIFY(resultOf(start.session.findProfile()));  // nobody knows that it is over
    sandbox.change(expired);
    QTRY_VERIFY(isOpen(start.host()));
    start.isProfileOfPlan = false;
    QVERIFY(resultOf(start.session.findProfile()));
  }

  // His copy of the configuration still tells of the former ones.
  void followsTheOperatorToOtherHosts_data() {
    QTest::addColumn<LoginChoices>("choices");
    QTest::newRow("with the saved session") << stayIn;
    QTest::newRow("with the password") << LoginChoices();
  }
  void followsTheOperatorToOtherHosts() {
    QFETCH(const LoginChoices, choices);
    const SandboxBackend sandbox;
    Start first(sandbox);
    resultOf(first.session.login("secure@tarsil.test", password, choices));
    QTRY_COMPARE(first.isSaved(), choices == stayIn);

    sandbox.change({{"config", {{"hosts", {"http://127.0.0.1:{apiB}"}}}}, {"refuse", {"a"}}});
    Start second(sandbox, first);
    if (choices != stayIn) resultOf(second.session.login("secure@tarsil.test", password, choices));
    QCOMPARE(second.session.stage(), Stage::home);
    QVERIFY(resultOf(second.session.reloadSubscriptionInfo()));
  }

  void asksForThePasswordWhenTheSavedSessionIsRefused() {
    const SandboxBackend sandbox;
    Start first(sandbox);
    first.signInForGood("classic@tarsil.test");

    const Json refusal{{"status", 401}, {"body", {{"message", "gone"}}}};
    sandbox.change({{"answers", {{"/api/v1/user/getSubscribe", refusal}}}});
    QVERIFY_THROWS_EXCEPTION(XboardAuthException, resultOf(first.session.reloadSubscriptionInfo()));
    QTRY_COMPARE(first.toast(), "loginSessionExpired");
    const Start second(sandbox, first);
    QCOMPARE(second.session.stage(), Stage::login);
    QCOMPARE(second.notice, "loginSessionExpired");
    const LoginForm form = second.session.formProvider.read();
    QCOMPARE(form.prefill, (LoginPrefill{"classic@tarsil.test", password}));
    QCOMPARE(form.choices, LoginChoices{.rememberMe = true});
    QCOMPARE(Start(sandbox, first).notice, "");
  }

  // The gateway still answers for the device.
  void noticesThatTheSessionOfADeviceWasEndedElsewhere_data() {
    QTest::addColumn<Json>("answer");
    QTest::addColumn<Stage>("stage");
    QTest::newRow("ended") << Json{{"status", 401}, {"body", {{"message", "gone"}}}} << Stage::login;
    QTest::newRow("an outage") << Json{{"status", 503}} << Stage::home;
    QTest::newRow("no answer") << Json{{"delay", 60'000}} << Stage::home;
  }
  void noticesThatTheSessionOfADeviceWasEndedElsewhere() {
    QFETCH(const Json, answer);
    const SandboxBackend sandbox;
    Start first(sandbox);
    first.signInForGood("secure@tarsil.test");
    sandbox.change({{"answers", {{"/api/v1/user/info", answer}}}});
    const Start second(sandbox, first);
    QTEST(second.session.stage(), "stage");
    QCOMPARE(second.notice, second.session.stage() == Stage::login ? "loginSessionExpired" : "");
  }

  void tellsIfNothingCanBeWritten() {
    const SandboxBackend sandbox;
    Start start(sandbox);
    const FullDisk disk;
    try {
      resultOf(start.session.login("secure@tarsil.test", password, stayIn));
      QFAIL("he got in");
    } catch (const XboardAuthException &failure) {
      QVERIFY(failure.userMessage.contains("文件读写失败"));
    }
  }

  void signsOutInTimeWithoutANetwork() {
    const SandboxBackend sandbox;
    Start start(sandbox);
    resultOf(start.session.login("secure@tarsil.test", password, stayIn));
    sandbox.change({{"answers", {{"op:revoke_device", {{"delay", 60'000}}}}}});
    resultOf(withTimeLimit(start.session.logout(), 10s));
    QCOMPARE(start.session.stage(), Stage::login);
  }

  void aSignOutThatWasCutShortLetsNobodyIn() {
    const SandboxBackend sandbox;
    Start start(sandbox);
    resultOf(start.session.login("secure@tarsil.test", password, stayIn));
    QTRY_VERIFY(start.session.formProvider.read().offlineAvailable);
    QTRY_VERIFY(!start.session.formProvider.read().sessionEmail.isEmpty());
    sandbox.change({{"answers", {{"op:revoke_device", {{"delay", 60'000}}}}}});
    const SharedResult<> leaving(start.session.logout());
    QTRY_VERIFY(sandbox.gatewayRequests().last().contains("revoke_device"));

    const Start next(sandbox, start);
    QCOMPARE(next.session.stage(), Stage::login);
    QVERIFY(!next.session.formProvider.read().offlineAvailable);
    resultOf(leaving.join());
  }

  void leavesNoWayInOnAFullDisk() {
    const SandboxBackend sandbox;
    Start start(sandbox);
    resultOf(start.session.login("classic@tarsil.test", password, stayIn));
    QTRY_VERIFY(start.session.formProvider.read().offlineAvailable && start.isSaved());
    auto disk = std::make_unique<FullDisk>(100);
    start.profilesRemoved = [&] { disk.reset(); };
    resultOf(start.session.logout());
    const Start next(sandbox, start);
    QCOMPARE(next.session.stage(), Stage::login);
    QVERIFY(!next.session.formProvider.read().offlineAvailable);
  }

  void staysInWhileTheNetworkSettingsCantBeRestored() {
    const SandboxBackend sandbox;
    Start start(sandbox);
    resultOf(start.session.login("classic@tarsil.test", password, stayIn));
    const auto isKept = [&] { return start.isSaved() && start.session.formProvider.read().offlineAvailable; };
    QTRY_VERIFY(isKept());
    start.isNetworkStuck = true;
    QVERIFY_THROWS_EXCEPTION(NetworkCleanupException, resultOf(start.session.logout()));
    QCOMPARE(start.session.stage(), Stage::home);
    QVERIFY(start.present());
    QVERIFY(!start.isNetworkLeftAlone);
    QTRY_VERIFY(isKept());
    QCOMPARE(Start(sandbox, start).session.stage(), Stage::home);
    start.isNetworkStuck = false;
    resultOf(start.session.logout());
    QCOMPARE(start.session.stage(), Stage::login);
  }

  void learnsOfANewPlan() {
    const SandboxBackend sandbox;
    Start start(sandbox);
    resultOf(start.session.login("classic@tarsil.test", password, stayIn));
    const auto plan = [&] { return start.state.accountSubscriptionProvider.read()->planId; };
    const auto buy = [&](int plan, const Json &trouble) {
      Json changes{{"accounts", {{"classic@tarsil.test", {{"plan_id", plan}}}}}};
      changes.update(trouble);
      sandbox.change(changes);
    };
    buy(2, Json::object());
    QVERIFY(resultOf(start.session.reloadSubscriptionInfo()));
    QCOMPARE(plan(), 2);
    buy(3, {{"answers", {{"/api/v1/user/getSubscribe", Json::array({{{"status", 500}}})}}}});
    QVERIFY(resultOf(start.session.refreshSubscriptionForced()));
    QCOMPARE(plan(), 3);
    buy(3, {{"refuse", {"a", "b"}}});
    QTRY_VERIFY(resultOf(outcomeOf(start.session.reloadSubscriptionInfo())).failure);
    QCOMPARE(plan(), 3);
  }

  // As after "Reset subscription" on the operator's site.
  void anotherTokenLeavesTheDeviceKnown() {
    const SandboxBackend sandbox;
    Start start(sandbox);
    start.signInForGood("secure@tarsil.test");
    sandbox.change({{"accounts", {{"secure@tarsil.test", {{"token", "another"}}}}}});
    for (int time = 0; time < 2; ++time) QVERIFY(resultOf(start.session.reloadSubscriptionInfo()));

    Start next(sandbox, start);
    QCOMPARE(next.session.stage(), Stage::home);
    resultOf(next.session.logout());
    QCOMPARE(sandbox.gatewayRequests().last().section(' ', 1), "revoke_device");
  }

  void aTokenThatChangedWhileNobodyWasSignedInIsTakenOver() {
    for (const QString email : {"secure@tarsil.test", "classic@tarsil.test"}) {
      const SandboxBackend sandbox;
      Start start(sandbox);
      start.signInForGood(email);
      sandbox.change({{"accounts", {{email.toStdString(), {{"token", "another"}}}}}});
      for (int time = 0; time < 2; ++time) {
        const Start next(sandbox, start);
        QVERIFY(next.present());
        QCOMPARE(next.present()->token, "another");
      }
    }
  }

  void writesNoSecretInTheClear() {
    QStringList lines;
    setLogSink([&](const Log &line) { lines += line.payload; });
    const auto unset = qScopeGuard([] { setLogSink({}); });
    const SandboxBackend sandbox;
    for (const QString email : {"secure@tarsil.test", "classic@tarsil.test"}) {
      Start start(sandbox);
      resultOf(start.session.login(email, password, stayIn));
      QVERIFY(resultOf(start.session.reloadSubscriptionInfo()));
      const SignedInSession session = *start.present();
      QVERIFY(start.session.formProvider.read().offlineAvailable);
      QTRY_VERIFY(start.isSaved());
      const QString log = lines.join('\n') + resultOf(EventLog::shared().readAll());
      QVERIFY(log.contains("auth.login.succeeded"));
      for (const QString &secret : {password, session.token, session.authData}) {
        QVERIFY(!log.contains(secret));
        QDirIterator files(start.home.file(""), QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
        QVERIFY(files.hasNext());
        while (files.hasNext()) QVERIFY(!readFile(files.next())->contains(secret.toUtf8()));
      }
    }
  }
};
QTEST_MAIN(AuthSessionTest)
#include "auth_session_test.moc"
