#include "api_executor.h"

#include <QSignalSpy>
#include <QTest>
#include <QTimer>

#include "../foundation/test_server.h"
#include "../widgets/test_services.h"
#include "account_api.h"
#include "app_controller.h"
#include "endpoint.h"
#include "event_log.h"
#include "test_certificate.h"
#include "test_operator.h"
#include "time_limit.h"

using namespace std::chrono_literals;

class ApiExecutorTest : public QObject {
  Q_OBJECT

  // A running program with a configuration that lists these hosts.
  struct Backend : TestProgram {
    explicit Backend(const QList<QUrl> &hosts, const TestOperator &us = {}, const QStringList &sources = {})
        : config(http, preferences, foreground, us.deployment(sources), home.file("emergency.json")),
          store(preferences) {
      replaceFile(home.file("emergency.json"), us.publish(hosts));
    }

    HttpClient http{&goDirect};
    RemoteConfigService config;
    ApiEndpointStore store;
    std::chrono::system_clock::time_point now{1000h};
    ApiEndpointRegistry registry{[this] { return now; }};
    ApiExecutor executor{config, store, registry};
    XboardApiClient api{http, executor, app};
  };

  static HttpRequest requestTo(const QUrl &url) { return {.url = url, .limits = {.receive = 2s}}; }
  static HttpRequest order(const QUrl &url) { return withForm(requestTo(url), {{"plan_id", "1"}}); }

  const TestCertificate trusted;
  const TestCertificate forged;

 private slots:
  void initTestCase() { trusted.trust(); }

  void readsFromAHealthyHost_data() {
    QTest::addColumn<TestServer::Answer>("first");
    QTest::addColumn<bool>("wrongCertificate");
    QTest::newRow("silent") << TestServer::Answer(staySilent) << false;
    QTest::newRow("hangs up") << TestServer::Answer(hangUp) << false;
    QTest::newRow("503") << answerWith(503, "") << false;
    QTest::newRow("wrong certificate") << answerWith(200, "") << true;
  }
  void readsFromAHealthyHost() {
    QFETCH(const TestServer::Answer, first);
    QFETCH(const bool, wrongCertificate);
    TestServer bad(first, wrongCertificate ? &forged : nullptr);
    TestServer good(answerWith(200, "{}"), wrongCertificate ? &trusted : nullptr);
    Backend backend({bad.url(), good.url()});
    const QUrl address = bad.url("/api/v1/user/info?x=1");

    HttpResponse answer = resultOf(backend.api.send(requestTo(address), {.retry = readOnly}));
    QCOMPARE(answer.url, good.url("/api/v1/user/info?x=1"));
    QVERIFY(good.requests[0].startsWith("GET /api/v1/user/info?x=1 "));

    // From now on also what has one attempt only begins with the healthy host.
    const qsizetype before = bad.requests.size();
    backend.now += 1min;
    answer = resultOf(backend.api.send(order(address)));
    QCOMPARE(answer.status, 200);
    QCOMPARE(bad.requests.size(), before);
    resultOf(backend.preferences.pendingWrites());
    QVERIFY(isSameOrigin(resultOf(backend.executor.candidates())[0], good.url()));
  }

  void reachesTheHealthyHostWhateverFailedBefore() {
    TestServer a(answerWith(503, "")), b(answerWith(503, "")), c(answerWith(503, "")), d(answerWith(503, ""));
    TestServer good(answerWith(200, "{}"));
    const QList<QUrl> hosts{a.url(), b.url(), c.url(), d.url(), good.url()};
    Backend backend(hosts);
    for (const QUrl &host : hosts.first(4)) backend.registry.recordFailure(host, hosts);
    backend.registry.recordSuccess(good.url(), hosts);
    backend.now += 1min;
    const HttpResponse answer = resultOf(backend.api.send(requestTo(good.url("/x")), {.retry = readOnly}));
    QCOMPARE(answer.status, 200);
  }

  void neverRepeatsWhatMayHaveTakenEffect_data() {
    QTest::addColumn<TestServer::Answer>("first");
    QTest::newRow("silent") << TestServer::Answer(staySilent);
    QTest::newRow("hangs up") << TestServer::Answer(hangUp);
    QTest::newRow("503") << answerWith(503, "");
  }
  void neverRepeatsWhatMayHaveTakenEffect() {
    QFETCH(const TestServer::Answer, first);
    TestServer a(first);
    TestServer b(answerWith(200, "{}"));
    for (const RetryPolicy &policy : {singleAttempt, preSendOnly}) {
      Backend backend({a.url(), b.url()});
      a.requests.clear();
      resultOf(outcomeOf(backend.api.send(order(a.url("/order")), {.retry = policy})));
      QCOMPARE(a.requests.size(), 1);
      QCOMPARE(b.requests.size(), 0);
    }
  }

  void signsInElsewhereIfTheHostNeverGotIt() {
    TestServer gone(staySilent);
    gone.close();
    TestServer good(answerWith(200, "{}"));
    Backend backend({gone.url(), good.url()});
    QCOMPARE(resultOf(backend.api.send(order(gone.url("/login")), {.retry = preSendOnly})).status, 200);
    QCOMPARE(good.requests.size(), 1);
  }

  void registersElsewhereIfTheHostCantHaveDoneIt_data() {
    QTest::addColumn<TestServer::Answer>("first");
    QTest::addColumn<int>("status");  // that the user gets; 0 if none
    for (const int status : {302, 307, 404, 503}) QTest::addRow("%d", status) << answerWith(status, "") << 200;
    for (const int status : {400, 429, 500, 502}) QTest::addRow("%d", status) << answerWith(status, "") << status;
    QTest::newRow("hangs up") << TestServer::Answer(hangUp) << 0;
  }
  void registersElsewhereIfTheHostCantHaveDoneIt() {
    QFETCH(const TestServer::Answer, first);
    TestServer a(first);
    TestServer b(answerWith(200, "{}"));
    Backend backend({a.url(), b.url()});
    const auto sent = resultOf(outcomeOf(backend.api.send(order(a.url("/register")), {.retry = unservedOnly})));
    QTEST(sent.value ? sent.value->status : 0, "status");
    QCOMPARE(a.requests.size(), 1);
  }

  void tellsWhetherAnOrderMayHaveTakenEffect_data() {
    QTest::addColumn<TestServer::Answer>("answer");
    QTest::addColumn<bool>("maybe");
    QTest::newRow("done") << answerWith(200, "{}") << true;
    QTest::newRow("refused") << answerWith(409, "{}") << false;
    QTest::newRow("refused as if done") << answerWith(200, R"({"status":"fail","message":"No"})") << false;
    QTest::newRow("failed") << answerWith(500, "") << true;
    QTest::newRow("hangs up") << TestServer::Answer(hangUp) << true;
    QTest::newRow("silent") << TestServer::Answer(staySilent) << true;
    QTest::newRow("gone") << TestServer::Answer() << false;
  }
  void tellsWhetherAnOrderMayHaveTakenEffect() {
    QFETCH(const TestServer::Answer, answer);
    QFETCH(const bool, maybe);
    TestServer host(answer);
    TestServer other(answerWith(200, "{}"));
    if (!answer) host.close();
    Backend backend({host.url(), other.url()});
    const HttpRequest pay = withJson(requestTo(host.url("/pay")), {{"trade_no", "T1"}});
    QCOMPARE(resultOf(backend.api.sendOnce(pay)).mayHaveTakenEffect, maybe);
    QCOMPARE(host.requests.size(), answer ? 1 : 0);
    QCOMPARE(other.requests.size(), 0);
    if (answer) QVERIFY(host.requests[0].endsWith("\r\n\r\n{\"trade_no\":\"T1\"}"));
  }

  void tellsSoAlsoIfNobodyWaitsAnyMore() {
    TestServer host(staySilent);
    Backend backend({host.url()});
    const HttpRequest pay = withJson(requestTo(host.url("/pay")), {{"trade_no", "T1"}});
    const auto stillWanted = [&] { return host.requests.isEmpty(); };
    QVERIFY(resultOf(backend.api.sendOnce(pay, {.stillWanted = stillWanted})).mayHaveTakenEffect);
    QVERIFY(!resultOf(backend.api.sendOnce(pay, {.stillWanted = stillWanted})).mayHaveTakenEffect);
  }

  // Whatever was pressed: without it he would be asked to try again, for ever.
  void tellsThatTheSessionHasEnded() {
    TestServer host(answerWith(401, "{}"));
    Backend backend({host.url()});
    const SignedInSession former{.endpoint = host.url(), .authData = "former"};
    const SignedInSession present{.endpoint = host.url(), .authData = "present"};
    backend.app.publishSession(present);
    const QSignalSpy rejected(&backend.app, &AppController::sessionRejected);
    resultOf(backend.api.send(authorizedRequest(former, "/x")));
    QCOMPARE(rejected.size(), 0);
    resultOf(backend.api.send(authorizedRequest(present, "/x")));
    QCOMPARE(rejected.size(), 1);
    resultOf(backend.api.sendOnce(withJson(authorizedRequest(present, "/x"), {})));
    QCOMPARE(rejected.size(), 2);
    backend.app.setOfflineMode(true);
    resultOf(backend.api.send(authorizedRequest(present, "/x")));
    QCOMPARE(rejected.size(), 2);
  }

  // Who looks into a lost answer would ask by what is gone.
  void nobodyGoesOnAfterTheProgramsEnd() {
    TestServer host(staySilent);
    auto backend = std::make_unique<Backend>(QList{host.url()});
    const SharedResult<XboardApiClient::Sent> sent(backend->api.sendOnce(order(host.url("/pay"))));
    QTRY_COMPARE(host.requests.size(), 1);
    backend.reset();
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(sent.join()));
  }

  void trustsOnlyHttpsAfterAForgedCertificate() {
    TestServer forger(answerWith(200, "{}"), &forged);
    TestServer plain(answerWith(200, "{}"));
    Backend backend({plain.url(), forger.url()});
    backend.registry.recordFailure(plain.url(), {plain.url(), forger.url()});
    const auto outcome = resultOf(outcomeOf(backend.api.send(requestTo(plain.url("/x")), {.retry = readOnly})));
    QCOMPARE(networkFailureOf(outcome.failure)->kind, ApiNetworkFailure::tls);
    QCOMPARE(plain.requests.size(), 0);
  }

  void givesTheLastAnswerIfAllHostsAreDown() {
    TestServer a(answerWith(502, "a"));
    TestServer b(answerWith(503, "b"));
    Backend backend({a.url(), b.url()});
    const HttpResponse answer = resultOf(backend.api.send(requestTo(a.url("/x")), {.retry = readOnly}));
    QCOMPARE(answer.body, "b");

    Backend nowhere({});
    QVERIFY_THROWS_EXCEPTION(XboardAuthException, resultOf(nowhere.api.send(requestTo(a.url()), {.retry = readOnly})));
  }

  void findsHostsThatTheStoredConfigurationDoesntKnow() {
    TestServer gone(answerWith(503, ""));
    TestServer moved(answerWith(200, "{}"));
    const TestOperator us;
    TestServer source([&](QTcpSocket &client, const QByteArray &) {
      QTimer::singleShot(300, &client, [&] { client.write(httpAnswer(200, us.publish({moved.url()}))); });
    });
    Backend backend({gone.url()}, us, {source.url().toString()});
    resultOf(ConfigCache(backend.preferences, us.deployment({source.url().toString()}), {})
                 .store(openVerified(us.publish({gone.url()}), us.deployment(), true)));
    QCOMPARE(resultOf(backend.api.send(requestTo(gone.url("/x")), {.retry = readOnly})).url, moved.url("/x"));
    QCOMPARE(gone.requests.size(), 1);
  }

  void allReadsSucceedAsSoonAsOneHostIsBack() {
    TestServer a(hangUp);
    TestServer b(hangUp);
    Backend backend({a.url(), b.url()});
    resultOf(outcomeOf(backend.api.send(requestTo(a.url("/x")), {.retry = readOnly})));
    b.setAnswer(answerWith(200, "{}"));
    backend.now += 1min;
    std::vector<SharedResult<HttpResponse>> reads;
    for (int i = 0; i < 20; ++i) reads.emplace_back(backend.api.send(requestTo(a.url("/x")), {.retry = readOnly}));
    for (const auto &read : reads) QCOMPARE(resultOf(read.join()).status, 200);
  }

  void allReadsLeaveAHostWithAWrongCertificate() {
    TestServer forger(answerWith(200, "forged"), &forged);
    TestServer good(answerWith(200, "{}"), &trusted);
    Backend backend({forger.url(), good.url()});
    std::vector<SharedResult<HttpResponse>> reads;
    for (int i = 0; i < 20; ++i) reads.emplace_back(backend.api.send(requestTo(forger.url("/x")), {.retry = readOnly}));
    for (const auto &read : reads) QCOMPARE(resultOf(read.join()).body, "{}");
  }

  void whoLeftHearsNothingAndNothingCounts() {
    bool wanted = true;
    const auto stillWanted = [&] { return wanted; };
    TestServer a([&](QTcpSocket &client, const QByteArray &) {
      wanted = false;
      client.disconnectFromHost();
    });
    TestServer b(answerWith(200, "{}"));
    Backend backend({a.url(), b.url()});
    const ApiOperation read{.retry = readOnly, .stillWanted = stillWanted};
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(backend.api.send(requestTo(a.url("/x")), read)));
    QCOMPARE(b.requests.size(), 0);

    a.setAnswer(answerWith(200, "{}"));
    QCOMPARE(resultOf(backend.api.send(requestTo(a.url("/x")))).url, a.url("/x"));

    wanted = true;
    a.setAnswer([&](QTcpSocket &client, const QByteArray &) {
      wanted = false;
      client.write(httpAnswer(200, "{}"));
    });
    const ApiOperation paid{.stillWanted = stillWanted, .acceptsSuccessWhenUnwanted = true};
    QCOMPARE(resultOf(backend.api.send(requestTo(a.url("/x")), paid)).status, 200);
  }

  void keepsSecretsOutOfTheEventLog() {
    TestServer broken(answerWith(503, R"({"token":"secret"})"));
    Backend backend({broken.url()});
    const SignedInSession session{.endpoint = broken.url("/login"), .authData = "secret"};
    const HttpRequest request =
        withForm(authorizedRequest(session, "/sub/secret?token=secret"), {{"password", "secret"}});
    resultOf(backend.api.send(request));
    const QString events = resultOf(EventLog::shared().readAll());
    QVERIFY(events.contains("api.request.route.failed"));
    QVERIFY(!events.contains("secret"));
    QVERIFY(!events.contains("127.0.0.1"));
  }

  void staysWithinItsBudget() {
    TestServer silent(staySilent);
    Backend backend({silent.url()});
    const ApiOperation read{.retry = readOnly, .budget = TimeBudget(300ms)};
    const HttpRequest request{.url = silent.url("/x")};
    const auto outcome = resultOf(outcomeOf(backend.api.send(request, read)));
    QVERIFY(*networkFailureOf(outcome.failure)->timeoutMs <= 300);
    QVERIFY_THROWS_EXCEPTION(TimedOut, resultOf(backend.api.send(request, read)));
    QCOMPARE(silent.requests.size(), 1);
  }
};

QTEST_GUILESS_MAIN(ApiExecutorTest)
#include "api_executor_test.moc"
