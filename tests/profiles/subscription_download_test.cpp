/*
 * Checks when a subscription download is tried a second time and that it ends within its time
 * limit. A local test server plays the provider and counts the requests, which tells a retry from
 * a single attempt.
 */
#include "subscription_download.h"

#include "../foundation/result_of.h"
#include "../foundation/test_server.h"
#include "http_request_service.h"

using namespace std::chrono_literals;

class SubscriptionDownloadTest : public QObject {
  Q_OBJECT

  HttpClient client{&goDirect};
  HttpRequestService http{client, client, [] { return "Tarsil"; }};

  auto fetch(const TestServer &server, std::chrono::milliseconds limit = 5s) {
    return resultOf(fetchSubscription(http, {.id = 5, .url = server.url("/s").toString()}, {}, limit));
  }

 private slots:
  // The second time as the program does its other requests: another way and another name may help.
  void triesTwiceWhereThatMayHelp_data() {
    QTest::addColumn<int>("status");
    QTest::addColumn<qsizetype>("requests");
    QTest::newRow("overloaded") << 503 << qsizetype(2);
    QTest::newRow("unknown") << 404 << qsizetype(1);
  }
  void triesTwiceWhereThatMayHelp() {
    QFETCH(int, status);
    TestServer server([=](QTcpSocket &socket, const QByteArray &request) {
      // Only the second attempt carries the program's name, so a retry would succeed in either
      // row. That the 404 row still throws shows that none was made.
      socket.write(request.contains("Tarsil") ? httpAnswer(200, "document") : httpAnswer(status, ""));
    });
    if (status == 503)
      QCOMPARE(fetch(server).document, "document");
    else
      QVERIFY_THROWS_EXCEPTION(SubscriptionDownloadError, fetch(server));
    QTEST(server.requests.size(), "requests");
  }

  void endsThoughTheServerNeverDoes() {
    const TestServer server(&answerForEver);
    QVERIFY_THROWS_EXCEPTION(SubscriptionDownloadError, fetch(server, 300ms));
    // Running out of time is final: the 300 ms aren't followed by another attempt.
    QCOMPARE(server.requests.size(), 1);
  }
};
QTEST_GUILESS_MAIN(SubscriptionDownloadTest)
#include "subscription_download_test.moc"
