#include "proxy_controller.h"

#include "../backend/backend_client.h"
#include "../core/test_connection.h"
#include "app_controller.h"
#include "backend_nodes.h"

static const QByteArray nestedProfile = R"(
proxies:
  - {name: Tokyo, type: ss, server: a.test, port: 1}
  - {name: Oslo, type: ss, server: b.test, port: 1}
  - {name: Rome, type: ss, server: c.test, port: 1}
proxy-groups:
  - {name: Nodes, type: select, proxies: [Tokyo, Europe, Fastest, Spread]}
  - {name: Europe, type: select, proxies: [Oslo, Rome]}
  - {name: Fastest, type: url-test, url: probe, proxies: [Tokyo, Oslo, Rome]}
  - {name: Spread, type: load-balance, url: probe, proxies: [Tokyo, Oslo]}
rules: ["MATCH,Nodes"]
)";

class ProxyControllerTest : public QObject {
  Q_OBJECT

  struct Program : TestConnection {
    Program() : TestConnection(nestedProfile) {
      QObject::connect(&core.client, &CoreRpcClient::eventReceived, [this](const CoreEvent &event) {
        if (event.type == CoreEventType::request) way = dumpJson(event.data["chains"]);
      });
      switchCore({{"nodes", {{"Tokyo", 10}, {"Oslo", 30}, {"Rome", -1}}}});
      resultOf(connection.applyConfiguration({}));
    }

    void switchCore(Json switches = Json::object()) const {
      switches["hosts"] = {{"page.test", "127.0.0.1:9"}};  // nobody answers there
      core.switchTo(dumpJson(switches));
    }

    // The node by which the traffic leaves now.
    QString exit() {
      way.clear();
      QNetworkAccessManager browser;
      browser.setProxy(QNetworkProxy(QNetworkProxy::HttpProxy, "127.0.0.1", port()));
      browser.get(
          QNetworkRequest(QUrl("http:/"
                               "/page.test")));
      return QTest::qWaitFor([this] { return !way.isEmpty(); }) ? jsonToText(parseJson(way)[0]) : "none";
    }
    int latency(const QString &name) const { return state.delayOf(name).value_or(-2); }
    QString toast() const { return toasts.current().toMap()["message"].toString(); }

    QByteArray way;
    AppController app{state};
    BackendClient operatorSide{Deployment()};
    BackendNodes backendNodes{state, app, {operatorSide.backend.api, operatorSide.backend.gateway}};
    ToastHost toasts;
    ProxyController proxies{{state, profiles, api, groups, connection, backendNodes, toasts}};
  };

  using Choices = QList<std::pair<QString, QString>>;

 private slots:
  void theChosenNodeIsTheOneInUse_data() {
    QTest::addColumn<Choices>("choices");
    QTest::addColumn<QString>("node");
    QTest::newRow("nested") << Choices{{"Nodes", "Europe"}, {"Europe", "Rome"}} << "Rome";
    QTest::newRow("the inner group first") << Choices{{"Europe", "Rome"}, {"Nodes", "Europe"}} << "Rome";
    QTest::newRow("automatic") << Choices{{"Nodes", "Fastest"}} << "Tokyo";
    QTest::newRow("fixed in an automatic one") << Choices{{"Nodes", "Fastest"}, {"Fastest", "Oslo"}} << "Oslo";
    QTest::newRow("and let go") << Choices{{"Nodes", "Fastest"}, {"Fastest", "Oslo"}, {"Fastest", "Oslo"}} << "Tokyo";
  }
  void theChosenNodeIsTheOneInUse() {
    QFETCH(Choices, choices);
    QFETCH(QString, node);
    Program it;
    resultOf(it.connection.requestConnection(true));
    QCOMPARE(it.exit(), "Tokyo");
    for (const auto &[group, member] : choices) it.proxies.onNodeChosen(group, member);
    QCOMPARE(it.state.currentProfileProvider.read()->currentGroupName, choices.last().first);
    QTRY_COMPARE(it.exit(), node);
    QTRY_VERIFY(it.core.calls().contains("resetConnections"));

    resultOf(it.connection.requestConnection(false));
    resultOf(it.connection.requestConnection(true));
    QCOMPARE(it.exit(), node);
  }

  // Whatever the core is doing when the user chooses.
  void noChoiceIsLost() {
    Program it;
    it.proxies.onNodeChosen("Nodes", "Europe");
    resultOf(it.connection.requestConnection(true));
    QCOMPARE(it.exit(), "Oslo");

    it.switchCore({{"delays", {{"setupConfig", 800}}}});
    const SharedResult<> applied(it.connection.applyConfiguration({.force = true}));
    QTRY_COMPARE(it.core.calls().last(), "setupConfig");
    it.proxies.onNodeChosen("Europe", "Rome");
    resultOf(applied.join());
    QTRY_COMPARE(it.exit(), "Rome");

    it.switchCore();
    resultOf(it.control.stop());
    it.proxies.onNodeChosen("Nodes", "Tokyo");
    QTest::qWait(700);
    resultOf(it.connection.requestConnection(true));
    QCOMPARE(it.exit(), "Tokyo");
    QCOMPARE(it.toast(), "");
  }

  void whatCannotBeChosenIsTold() {
    Program it;
    it.proxies.onNodeChosen("Spread", "Oslo");
    QCOMPARE(it.toast(), qtTrId("notSelectedTip"));
    QVERIFY(it.state.selectedMapProvider.read().isEmpty());

    it.toasts.dismissByUser(it.toasts.current().toMap()["id"].toString());
    it.switchCore({{"answers", {{"changeProxy", "no"}}}});
    it.proxies.onNodeChosen("Nodes", "Europe");
    QTRY_COMPARE(it.toast(), qtTrId("hongKongSelectionFailed"));
    QCOMPARE(it.state.selectedMapProvider.read().value("Nodes"), "Europe");
  }

  void latenciesAreMeasured() {
    Program it;
    const SharedResult<> tested(it.proxies.runGroupDelayTest({"Tokyo", "Europe", "Rome"}));
    for (const char *name : {"Tokyo", "Europe", "Rome"}) QCOMPARE(it.latency(name), 0);
    resultOf(tested.join());
    QCOMPARE(it.latency("Tokyo"), 10);
    QCOMPARE(it.latency("Europe"), 30);
    QCOMPARE(it.latency("Rome"), -1);
    QCOMPARE(it.state.sortNumProvider.read(), 1);
  }

  void aRunningTestEndsWithTheCore() {
    Program it;
    it.switchCore({{"nodes", {{"Tokyo", "hang"}}}});
    const SharedResult<> tested(it.proxies.testProxyDelay("Tokyo"));
    QCOMPARE(it.latency("Tokyo"), 0);
    resultOf(it.control.stop());
    resultOf(tested.join());
    QCOMPARE(it.latency("Tokyo"), -1);
  }
};
QTEST_MAIN(ProxyControllerTest)
#include "proxy_controller_test.moc"
