#include "http_client.h"

#include <QTest>
#include <QTimer>

#include "../foundation/result_of.h"
#include "../foundation/test_server.h"
#include "message_catalog.h"
#include "request_failure.h"
#include "shared_result.h"
#include "test_certificate.h"

using namespace std::chrono_literals;

static NetworkFailure failureOf(HttpClient &http, const HttpRequest &request) {
  try {
    resultOf(http.send(request));
  } catch (const HttpFailure &failure) {
    return failure.facts;
  }
  qFatal("the request was answered");
}

class HttpClientTest : public QObject {
  Q_OBJECT
 private slots:
  void initTestCase() { trusted.trust(); }

  void sendsOnceWhatMayHaveTakenEffect_data() {
    QTest::addColumn<bool>("secure");
    QTest::addColumn<QByteArray>("method");
    QTest::addColumn<QByteArray>("body");
    QTest::addColumn<bool>("reused");  // a connection on which an answer came before
    for (const bool secure : {false, true})
      for (const bool reused : {false, true}) {
        const char *way = secure ? "https" : "http";
        QTest::addRow("%s, %d", way, reused) << secure << QByteArray("POST") << QByteArray("order=1") << reused;
        QTest::addRow("%s, %d, without body", way, reused) << secure << QByteArray("POST") << QByteArray() << reused;
        QTest::addRow("%s, %d, GET", way, reused) << secure << QByteArray("GET") << QByteArray("") << reused;
      }
  }
  void sendsOnceWhatMayHaveTakenEffect() {
    QFETCH(const bool, secure);
    QFETCH(const bool, reused);
    QFETCH(const QByteArray, method);
    QFETCH(const QByteArray, body);
    TestServer server(answerWith(200, "{}"), secure ? &trusted : nullptr);
    if (reused) resultOf(http.send({.url = server.url("/before")}));
    server.requests.clear();
    server.setAnswer(hangUp);

    const NetworkFailure failure = failureOf(http, {.url = server.url("/order"), .method = method, .body = body});
    QCOMPARE(server.requests.size(), 1);
    QVERIFY(server.requests[0].startsWith(method + " /order"));
    QVERIFY(server.requests[0].endsWith("\r\n\r\n" + body));
    QCOMPARE(failure.kind, ApiNetworkFailure::connectionReset);
    QVERIFY(!isPreSendFailure(failure));
  }

  void tellsThatTheServerMoved() {
    TestServer server(staySilent);
    for (const int status : {307, 308}) {
      server.setAnswer(answerWith(status, "", "Location: /other\r\n"));
      QCOMPARE(resultOf(http.send({.url = server.url("/a"), .method = "POST", .body = "d"})).status, status);
    }
    QCOMPARE(server.requests.size(), 2);
  }

  void givesEveryAnswer() {
    const QByteArray headers = "Set-Cookie: who=me\r\nLocation: /other\r\nWWW-Authenticate: Basic realm=\"x\"\r\n";
    TestServer server(staySilent);
    for (const int status : {200, 302, 401, 404, 422, 500, 503}) {
      server.setAnswer(answerWith(status, R"({"message":"no"})", headers));
      const HttpResponse answer = resultOf(http.send({.url = server.url("/a?b=c"), .method = "POST", .body = "d"}));
      QCOMPARE(answer.status, status);
      QCOMPARE(answer.url, server.url("/a?b=c"));
      QCOMPARE(answer.body, R"({"message":"no"})");
      QCOMPARE(answer.header("location"), "/other");
    }
    QCOMPARE(server.requests.size(), 7);
    QVERIFY(!server.requests.last().toLower().contains("cookie"));
  }

  void asksInTheProgramsLanguage() {
    MessageCatalog texts("ru");
    QCoreApplication::installTranslator(&texts);
    TestServer server(answerWith(200, "{}"));
    resultOf(http.send({.url = server.url()}));
    texts.setLanguage("zh_CN");
    resultOf(http.send({.url = server.url()}));
    QVERIFY(server.requests[0].contains("\r\nAccept-Language: ru\r\n"));
    QVERIFY(server.requests[1].contains("\r\nAccept-Language: zh-CN\r\n"));
  }

  void endsWithinItsLimits() {
    const auto limits = [](auto connect, auto receive, auto whole) {
      return HttpLimits{.connect = connect, .receive = receive, .whole = whole};
    };
    TestServer silent(staySilent);
    NetworkFailure failure = failureOf(http, {.url = silent.url(), .limits = limits(5s, 100ms, 5s)});
    QCOMPARE(failure.kind, ApiNetworkFailure::timeout);
    QCOMPARE(failure.timeoutPhase, ApiNetworkTimeoutPhase::receive);
    QCOMPARE(failure.timeoutMs, 100);

    QTcpServer neverEncrypts;
    neverEncrypts.listen(QHostAddress::LocalHost);
    const QUrl address(QStringLiteral("https://127.0.0.1:%1").arg(neverEncrypts.serverPort()));
    failure = failureOf(http, {.url = address, .limits = limits(100ms, 5s, 5s)});
    QCOMPARE(failure.timeoutPhase, ApiNetworkTimeoutPhase::connect);
    QVERIFY(isPreSendFailure(failure));

    TestServer trickling([](QTcpSocket &client, const QByteArray &) {
      client.write("HTTP/1.1 200 OK\r\n\r\n");
      auto *timer = new QTimer(&client);
      timer->callOnTimeout(&client, [&client] { client.write("x"); });
      timer->start(20);
    });
    failure = failureOf(http, {.url = trickling.url(), .limits = limits(5s, 1000ms, 1500ms)});
    QCOMPARE(failure.kind, ApiNetworkFailure::timeout);
    QCOMPARE(failure.timeoutMs, 1500);
  }

  void connectsAnewToAHostThatWasSilent() {
    QTcpServer neverEncrypts;
    neverEncrypts.listen(QHostAddress::LocalHost);
    const QUrl address(QStringLiteral("https://127.0.0.1:%1").arg(neverEncrypts.serverPort()));
    for (int attempt = 0; attempt < 2; ++attempt) {
      failureOf(http, {.url = address, .limits = {.connect = 200ms}});
      QVERIFY(neverEncrypts.nextPendingConnection());
    }
  }

  void tellsWhyNothingCame() {
    TestServer gone(staySilent);
    gone.close();
    QCOMPARE(failureOf(http, {.url = gone.url()}).kind, ApiNetworkFailure::connectionRefused);

    TestServer cutOff([](QTcpSocket &client, const QByteArray &) {
      client.write("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\n{\"half\":");
      client.disconnectFromHost();
    });
    QCOMPARE(failureOf(http, {.url = cutOff.url()}).kind, ApiNetworkFailure::connectionReset);

    const TestCertificate forged;
    TestServer forger(answerWith(200, "{}"), &forged);
    const NetworkFailure failure = failureOf(http, {.url = forger.url(), .method = "POST", .body = "password"});
    QCOMPARE(failure.kind, ApiNetworkFailure::tls);
    QCOMPARE(failure.tlsReason, ApiTlsFailure::untrusted);
    QVERIFY(isPreSendCertificateFailure(failure));
    QCOMPARE(forger.requests.size(), 0);

    QTcpServer plain;
    plain.listen(QHostAddress::LocalHost);
    connect(&plain, &QTcpServer::newConnection,
            [&] { plain.nextPendingConnection()->write("HTTP/1.1 400 no\r\n\r\n"); });
    const QUrl address(QStringLiteral("https://127.0.0.1:%1").arg(plain.serverPort()));
    QCOMPARE(failureOf(http, {.url = address}).tlsReason, ApiTlsFailure::handshakeFailed);
  }

  void takesHugeAndBrokenAnswersForUnreadable() {
    TestServer huge([](QTcpSocket &client, const QByteArray &) {
      client.write("HTTP/1.1 200 OK\r\n\r\n");
      const auto writeMore = [&client] {
        if (client.bytesToWrite() < 1'000'000) client.write(QByteArray(4'000'000, '['));
      };
      connect(&client, &QTcpSocket::bytesWritten, &client, writeMore);
      writeMore();
    });
    TestServer announcing([](QTcpSocket &client, const QByteArray &) {
      client.write("HTTP/1.1 200 OK\r\nContent-Length: 100000000\r\n\r\n[");
    });
    for (const TestServer *server : {&huge, &announcing}) {
      const HttpResponse answer = resultOf(http.send({.url = server->url()}));
      QCOMPARE(answer.status, 200);
      QVERIFY(answer.body.isEmpty());
      QVERIFY_THROWS_EXCEPTION(FormatError, resultOf(readJsonBody(answer)));
    }

    for (const qsizetype size : {10, 1'000'000})
      QVERIFY_THROWS_EXCEPTION(FormatError, resultOf(readJsonBody({.body = QByteArray(size, '[')})));
  }

  void handsOverWhatComes() {
    const QByteArray package(5'000'000, 'p');
    TestServer server(answerWith(200, package));
    qint64 received = 0;
    HttpRequest request{.url = server.url(), .limits = {.whole = {}, .body = 1000}};
    request.takeBody = [&](const HttpResponse &head, const QByteArray &piece) {
      received += piece.size();
      return head.status == 200 && head.announcedSize() == package.size();
    };
    const HttpResponse whole = resultOf(http.send(request));
    QCOMPARE(received, package.size());
    QVERIFY(whole.isSuccess() && whole.body.isEmpty());

    // Until it is enough, or can't be taken.
    received = 0;
    request.takeBody = [&](const HttpResponse &, const QByteArray &piece) { return (received += piece.size()) < 10; };
    QCOMPARE(resultOf(http.send(request)).status, 200);
    QVERIFY(received >= 10 && received < package.size());
    request.takeBody = [](const HttpResponse &, const QByteArray &) -> bool { throw std::domain_error("full"); };
    QVERIFY_THROWS_EXCEPTION(std::domain_error, resultOf(http.send(request)));

    // What breaks off is a failure.
    server.setAnswer([](QTcpSocket &client, const QByteArray &) {
      client.write("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
      client.disconnectFromHost();
    });
    request.takeBody = [](const HttpResponse &, const QByteArray &) { return true; };
    QCOMPARE(failureOf(http, request).kind, ApiNetworkFailure::connectionReset);
  }

  void goesTheWayItIsTold() {
    TestServer proxy(answerWith(200, "through the proxy"));
    TestServer server(answerWith(200, "direct"));
    qputenv("http_proxy", proxy.url().toEncoded());
    const auto through = [&](const QUrl &) {
      return QNetworkProxy(QNetworkProxy::HttpProxy, "127.0.0.1", proxy.serverPort());
    };
    HttpClient proxied(through);
    // The system's proxy is never asked for a host that is obviously this computer.
    QCOMPARE(resultOf(http.send({.url = server.url("/", "0.0.0.0")})).body, "direct");
    QCOMPARE(resultOf(proxied.send({.url = server.url("/", "localhost")})).body, "through the proxy");
    qunsetenv("http_proxy");
  }

  void servesManyRequestsAtOnce() {
    constexpr int count = 20;
    QList<QTcpSocket *> waiting;
    TestServer server([&](QTcpSocket &client, const QByteArray &) {
      waiting.append(&client);
      if (waiting.size() < count) return;
      for (QTcpSocket *each : waiting) each->write(httpAnswer(200, "{}"));
    });
    std::vector<SharedResult<HttpResponse>> answers;
    for (int i = 0; i < count; ++i)
      answers.emplace_back(http.send({.url = server.url(), .limits = {.connect = 2s, .receive = 3s}}));
    for (const auto &answer : answers) QCOMPARE(resultOf(answer.join()).status, 200);
  }

  void endsWithItsOwner() {
    TestServer silent(staySilent);
    auto owner = std::make_unique<QObject>();
    const SharedResult<HttpResponse> owned(http.send({.url = silent.url(), .owner = owner.get()}));
    owner.reset();
    auto client = std::make_unique<HttpClient>(&goDirect);
    const SharedResult<HttpResponse> answer(client->send({.url = silent.url()}));
    client.reset();
    for (const auto &result : {owned, answer}) {
      const auto outcome = resultOf(outcomeOf(result.join()));
      QCOMPARE(networkFailureOf(outcome.failure)->kind, ApiNetworkFailure::cancelled);
    }
  }

  void isntSentIfItsOwnerGoesAtOnce() {
    TestServer server(answerWith(200, "{}"), &trusted);
    trusted.trust();
    auto owner = std::make_unique<QObject>();
    const SharedResult<HttpResponse> answer(http.send({.url = server.url(), .owner = owner.get()}));
    owner.reset();
    QVERIFY_THROWS_EXCEPTION(HttpFailure, resultOf(answer.join()));
    QCOMPARE(server.requests.size(), 0);
  }

 private:
  const TestCertificate trusted;
  HttpClient http{&goDirect};
};

QTEST_GUILESS_MAIN(HttpClientTest)
#include "http_client_test.moc"
