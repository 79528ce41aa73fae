#include "api_status_controller.h"

#include "../foundation/test_server.h"
#include "../widgets/test_services.h"
#include "../widgets/test_window.h"
#include "test_operator.h"

using namespace std::chrono_literals;

static const TestServer::Answer healthy = answerWith(200, R"({"status":"success","data":{}})");

class ApiStatusTest : public QObject {
  Q_OBJECT

  // A page with the button, and dialogs above it.
  struct Page : TestProgram, TestWindow {
    explicit Page(const QByteArray &envelope, QSize size = {1280, 1000})
        : TestWindow(size),
          config(http, preferences, foreground, us.deployment({"http://127.0.0.1:1/down"}),
                 home.file("emergency.json")) {
      replaceFile(home.file("emergency.json"), envelope);
      engine.rootContext()->setContextProperty("apiStatus", &status);
      engine.rootContext()->setContextProperty("asker", &dialogs);
      show(
          "Loader { Component.onCompleted: setSource('qrc:/Tarsil/Backend/ApiStatusButton.qml', { status: apiStatus }) "
          "}"
          "DialogHost { dialogs: asker }");
    }
    ~Page() { TestWindow::window.reset(); }

    void closeDialog() {
      click("api-health-dialog-close");
      QTRY_VERIFY(!item("api-health-dialog-close"));
    }

    HttpClient http{&goDirect};
    RemoteConfigService config;
    ApiEndpointRegistry registry;
    ApiCheck check{http, config, registry, foreground};
    int exports = 0;
    ApiStatusController status{check, foreground, dialogs, toasts, [this] { return exportLogs(); }};

   private:
    QCoro::Task<bool> exportLogs() {
      ++exports;
      co_return true;
    }
  };

  static inline const TestOperator us;

 private slots:
  void tellsWhichHostsAnswer() {
    TestServer good(healthy);
    TestServer page(answerWith(200, "<html>"));
    TestServer broken(answerWith(502, ""));
    TestServer back(hangUp);
    // No configuration source answers, and nobody need know.
    Page shown(us.publish({good.url("/panel"), page.url(), broken.url(), back.url()}));
    QTRY_COMPARE(shown.textOf("api-health-status-button"), "API status: 25%");
    QVERIFY(good.requests[0].startsWith("GET /api/v1/guest/comm/config "));

    shown.click("api-health-status-button");
    QTRY_VERIFY(shown.item("api-health-endpoint-3"));
    QCOMPARE(good.requests.size(), 1);
    QVERIFY(shown.textOf("api-health-value-0").endsWith(" ms"));
    QVERIFY(shown.textOf("api-health-reason-1").startsWith("This network asks you to sign in first."));
    QVERIFY(shown.textOf("api-health-reason-2").contains("HTTP 502"));
    QCOMPARE(shown.textOf("api-health-value-3"), "Unreachable");

    back.setAnswer(healthy);
    shown.click("api-health-test-3");
    QTRY_VERIFY(shown.textOf("api-health-value-3").endsWith(" ms"));
    QCOMPARE(shown.status.percent(), 50);
    QCOMPARE(good.requests.size(), 1);

    page.setAnswer(healthy);
    broken.setAnswer(healthy);
    shown.click("api-health-test-all-button");
    QTRY_COMPARE(shown.status.percent(), 100);
    shown.click("api-health-export-logs");
    QTRY_COMPARE(shown.exports, 1);
    QCOMPARE(shown.toast(), "Export Success");
    shown.closeDialog();
  }

  void requestsBeginWithTheHostThatAnswered() {
    TestServer silent(staySilent);
    TestServer good(healthy);
    const QList<QUrl> hosts{silent.url(), good.url()};
    Page shown(us.publish(hosts));
    QTRY_COMPARE(shown.registry.orderEndpointCandidates(hosts, {}).endpoints.first(), good.url());
    QVERIFY(shown.status.checking());
  }

  void tellsWhyThereIsNothingToAsk() {
    Page shown(TestOperator().publish({QUrl("http://127.0.0.1:1")}), {380, 400});
    QTRY_VERIFY(!shown.status.checking());
    QCOMPARE(shown.textOf("api-health-status-button"), "API status is unavailable");
    shown.click("api-health-status-button");
    QTRY_VERIFY(shown.textOf("api-health-failure").startsWith("Remote configuration verification failed."));
    shown.closeDialog();
  }

  void showsTheLatestOfTwoTests() {
    QPointer<QTcpSocket> late;
    TestServer host([&](QTcpSocket &client, const QByteArray &) { late = &client; });
    TestServer broken(answerWith(502, ""));
    Page shown(us.publish({host.url(), broken.url()}));
    QTRY_VERIFY(late);
    late->write(httpAnswer(200, R"({"status":"success","data":{}})"));
    QTRY_COMPARE(shown.status.percent(), 50);

    late.clear();
    shown.status.testEndpoint(0);
    QTRY_VERIFY(late);
    host.setAnswer(healthy);
    shown.status.testAll();
    QTRY_VERIFY(!shown.status.checking());
    late->write(httpAnswer(503, ""));
    QTRY_VERIFY(!shown.status.endpoints()[0].toMap()["testing"].toBool());
    QCOMPARE(shown.status.percent(), 50);
  }

  void finishesATestWhileTheUserLooksElsewhere() {
    TestServer host(hangUp);
    Page shown(us.publish({host.url()}));
    QTRY_COMPARE(shown.status.level(), ApiStatusController::ApiHealthLevel::critical);
    host.setAnswer(healthy);
    shown.status.testAll();
    shown.foreground.setWindowActive(false);
    shown.foreground.setWindowActive(true);
    QTRY_VERIFY(!shown.status.checking());
    QCOMPARE(shown.status.percent(), 100);
  }

  void restsWhileNobodyLooks() {
    TestServer good(healthy);
    Page shown(us.publish({good.url()}));
    QTRY_COMPARE(shown.status.percent(), 100);
    shown.foreground.setNetworkAvailable(false);
    QCOMPARE(good.requests.size(), 1);
    good.setAnswer(hangUp);
    shown.foreground.setNetworkAvailable(true);
    QTRY_COMPARE(shown.status.percent(), 0);
    QCOMPARE(shown.status.level(), ApiStatusController::ApiHealthLevel::critical);

    shown.item("api-health-status-button")->setVisible(false);
    const qsizetype before = good.requests.size();
    shown.foreground.setNetworkAvailable(true);
    QVERIFY(!shown.status.checking());
    QCOMPARE(good.requests.size(), before);
  }
};

QTEST_MAIN(ApiStatusTest)
#include "api_status_test.moc"
