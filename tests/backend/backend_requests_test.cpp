#include "http_request_service.h"

#include <QTest>

#include "../foundation/test_server.h"
#include "api_replies.h"
#include "backend_client.h"

using namespace std::chrono_literals;

// The whole way to the operator, as the program has it, against the sandbox. What counts is what arrived there.
class BackendRequestsTest : public QObject {
  Q_OBJECT

  static QStringList arrivals(const SandboxBackend &sandbox, const QString &path) {
    QStringList list;
    for (const Json &request : sandbox.requests())
      if (jsonToText(request["path"]) == path) list.append(jsonToText(request["host"]));
    return list;
  }

  static QUrl webPage(const SandboxBackend &sandbox) {
    QUrl page(sandbox.deployment.tools.connectivityChecks[0]);
    page.setHost("localhost");  // only the sandbox's core knows the other name
    return page;
  }

 private slots:
  void aPostThatMayHaveTakenEffectArrivesOnce_data() {
    QTest::addColumn<QString>("host");
    QTest::newRow("http") << "http://127.0.0.1:{apiA}";
    QTest::newRow("https") << "https://localhost:{secureA}";
  }
  void aPostThatMayHaveTakenEffectArrivesOnce() {
    QFETCH(const QString, host);
    const QString login = "/api/v1/passport/auth/login";
    SandboxBackend sandbox;
    sandbox.change(
        {{"config", {{"hosts", {host, "http://127.0.0.1:{apiB}"}}}}, {"answers", {{login, {{"drop", "after"}}}}}});
    BackendClient client(sandbox.deployment);
    const HttpRequest request = withForm({.url = client.host().resolved(QUrl(login))}, {{"email", "me@tarsil.test"}});
    const auto outcome = resultOf(outcomeOf(client.backend.api.send(request, {.retry = preSendOnly})));
    QCOMPARE(networkFailureOf(outcome.failure)->kind, ApiNetworkFailure::connectionReset);
    QCOMPARE(arrivals(sandbox, login), QStringList("a"));
  }

  void toolsAskAsABrowserOrInTheProgramsName() {
    SandboxBackend sandbox;
    BackendClient client(sandbox.deployment);
    HttpRequestService &tools = client.backend.requests;
    const HttpRequest request{.url = webPage(sandbox)};
    QCOMPARE(resultOf(tools.sendDirect(request)).status, 204);
    resultOf(tools.sendProxied(request));
    client.state.patchClashConfigProvider.update([](PatchClashConfig &core) { core.globalUa = "mine"; });
    resultOf(tools.sendProxied(request));

    QStringList names;
    for (const Json &arrived : sandbox.requests())
      if (arrived["host"] == "web") names.append(jsonToText(arrived["headers"]["user-agent"]).section(u'/', 0, 0));
    QCOMPARE(names, QStringList({"Mozilla", "Tarsil", "mine"}));
  }

  // The system's proxy is then our own core. Nothing is ever sent there for an address that is obviously this computer.
  void whileConnectedOnlySomeRequestsPassTheCore() {
    SandboxBackend sandbox;
    sandbox.change({{"config", {{"hosts", {"http://localhost:{apiA}"}}}}});
    TestServer core(answerWith(200, R"({"status":"success","data":{}})"));
    qputenv("http_proxy", core.url().toEncoded());
    const auto unset = qScopeGuard([] { qunsetenv("http_proxy"); });
    for (QString &source : sandbox.deployment.backend.configSources) source.replace("127.0.0.1", "0.0.0.0");
    BackendClient client(sandbox.deployment);
    client.state.patchClashConfigProvider.update(
        [&](PatchClashConfig &config) { config.mixedPort = core.serverPort(); });
    client.state.runTimeProvider.set(0);

    const QUrl account = client.host().resolved(QUrl("/api/v1/user/info"));
    const QUrl tool = webPage(sandbox);
    QCOMPARE(resultOf(client.backend.requests.sendDirect({.url = tool})).status, 204);
    QCOMPARE(core.requests.size(), 0);

    resultOf(client.backend.api.send({.url = account}));
    resultOf(client.backend.check.checkRemoteConfig(true));
    resultOf(client.backend.requests.sendProxied({.url = tool}));
    resultOf(client.backend.requests.sendIpCheck({.url = tool}));
    QStringList passed;
    for (const QByteArray &request : core.requests) passed.append(QUrl(request.split(' ')[1]).path());
    QCOMPARE(passed, QStringList({"/api/v1/user/info", "/api/v1/guest/comm/config", tool.path(), tool.path()}));
  }

  void aReadFindsTheHealthyHost_data() {
    QTest::addColumn<Json>("switches");
    QTest::addColumn<QStringList>("asked");
    QTest::addColumn<QString>("scheme");
    const std::string path = "a /api/v1/guest/comm/config";
    const QStringList both{"a", "b"};
    QTest::newRow("refused") << Json{{"refuse", {"a"}}} << QStringList("b") << "http";
    QTest::newRow("503") << Json{{"answers", {{path, {{"status", 503}}}}}} << both << "http";
    QTest::newRow("closes") << Json{{"answers", {{path, {{"drop", "before"}}}}}} << both << "http";
    QTest::newRow("silent") << Json{{"answers", {{path, {{"delay", 60000}}}}}} << both << "http";
    const Json hosts{"http://127.0.0.1:{apiA}", "https://localhost:{untrusted}", "http://127.0.0.1:{apiB}",
                     "https://localhost:{secureB}"};
    QTest::newRow("refused, then a wrong certificate")
        << Json{{"refuse", {"a"}}, {"config", {{"hosts", hosts}}}} << QStringList("b") << "https";
  }
  void aReadFindsTheHealthyHost() {
    QFETCH(const Json, switches);
    const QString path = "/api/v1/guest/comm/config";
    SandboxBackend sandbox;
    sandbox.change(switches);
    BackendClient client(sandbox.deployment);
    HttpRequest request{.url = client.host().resolved(QUrl(path))};
    request.limits.receive = 2s;
    const HttpResponse answer = resultOf(client.backend.api.send(request, {.retry = readOnly}));
    QCOMPARE(jsonToText(resultOf(readApiObject(answer, "", ""))["status"]), "success");
    QTEST(answer.url.scheme(), "scheme");
    QStringList asked = arrivals(sandbox, path);
    asked.removeDuplicates();  // Qt repeats a GET by itself
    QTEST(asked, "asked");
  }
};

QTEST_MAIN(BackendRequestsTest)
#include "backend_requests_test.moc"
