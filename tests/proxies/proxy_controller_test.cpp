#include <signal.h>

#include "current_group.h"
#include "nodes_program.h"
#include "records/app_settings.h"

class ProxyControllerTest : public QObject {
  Q_OBJECT

  using Choices = QList<std::pair<QString, QString>>;

 private slots:
  void theChosenNodeIsTheOneInUse_data() {
    QTest::addColumn<Choices>("choices");
    QTest::addColumn<QString>("node");
    QTest::addColumn<QString>("shown");
    const auto row = [](const char *name, const Choices &choices, const char *node, const char *shown) {
      QTest::newRow(name) << choices << node << shown;
    };
    row("nested", {{"Nodes", "Europe"}, {"Europe", "Rome"}}, "Rome", "Europe");
    row("the inner group first", {{"Europe", "Rome"}, {"Nodes", "Europe"}}, "Rome", "Nodes");
    row("in a group that isn't used", {{"Europe", "Rome"}}, "Tokyo", "Nodes");
    row("automatic", {{"Nodes", "Fastest"}}, "Tokyo", "Nodes");
    row("fixed in an automatic one", {{"Nodes", "Fastest"}, {"Fastest", "Oslo"}}, "Oslo", "Fastest");
    row("and let go", {{"Nodes", "Fastest"}, {"Fastest", "Oslo"}, {"Fastest", "Oslo"}}, "Tokyo", "Fastest");
  }
  void theChosenNodeIsTheOneInUse() {
    QFETCH(Choices, choices);
    QFETCH(QString, node);
    NodesProgram it;
    resultOf(it.connection.requestConnection(true));
    QCOMPARE(it.exit(), "Tokyo");
    for (const auto &[group, member] : choices) it.proxies.onNodeChosen(group, member);
    QTRY_COMPARE(it.exit(), node);
    QTRY_VERIFY(it.core.calls().contains("resetConnections"));
    const CurrentGroup current(it.state, it.connection, it.proxies);
    QTRY_COMPARE(current.usedProvider.read().proxyName, node);
    QCOMPARE(current.carrierProvider.read(), "Nodes");
    QTEST(current.groupProvider.read().name, "shown");

    resultOf(it.connection.requestConnection(false));
    resultOf(it.connection.requestConnection(true));
    QCOMPARE(it.exit(), node);
  }

  // Whatever the core is doing when the user chooses.
  void noChoiceIsLost() {
    NodesProgram it;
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

  void withoutAProfileNothingIsChosen() {
    NodesProgram it;
    it.state.currentProfileIdProvider.set({});
    it.proxies.selectProxy("Nodes", "Oslo");
    QVERIFY(!it.proxies.hasChosenSince(0));
  }

  // The proxy of the user's own stays the last hop.
  void theOwnProxyGetsTheChosenNode() {
    NodesProgram it;
    it.state.appSettingProvider.update([](AppSettingProps &settings) {
      settings.chainProxies = {{.name = "Own", .server = "own.test", .port = 8080}};
      settings.activeChainProxyName = "Own";
    });
    it.state.patchClashConfigProvider.update([](PatchClashConfig &settings) { settings.mode = Mode::global; });
    it.proxies.onNodeChosen("GLOBAL", "Oslo");
    resultOf(it.connection.requestConnection(true));
    it.proxies.onNodeChosen("GLOBAL", "Rome");
    QTRY_VERIFY(it.document().contains(R"(dialer-proxy: "Rome")"));
    QVERIFY(!it.core.calls().contains("changeProxy"));
    const CurrentGroup current(it.state, it.connection, it.proxies);
    QTRY_COMPARE(current.usedProvider.read().proxyName, "Rome");
  }

  void whatCannotBeChosenIsTold() {
    NodesProgram it;
    it.proxies.onNodeChosen("Spread", "Oslo");
    QCOMPARE(it.toast(), qtTrId("notSelectedTip"));
    QVERIFY(it.state.selectedMapProvider.read().isEmpty());

    it.toasts.dismissByUser(it.toasts.current().toMap()["id"].toString());
    it.switchCore({{"answers", {{"changeProxy", "no"}}}});
    it.proxies.onNodeChosen("Nodes", "Europe");
    QTRY_COMPARE(it.toast(), qtTrId("hongKongSelectionFailed"));
    QCOMPARE(it.state.selectedMapProvider.read().value("Nodes"), "Europe");
    const CurrentGroup current(it.state, it.connection, it.proxies);
    QCOMPARE(current.usedProvider.read().proxyName, "Tokyo");  // what is really in use
    it.switchCore();
    resultOf(it.connection.requestConnection(true));
    QCOMPARE(it.exit(), "Oslo");
    QCOMPARE(current.usedProvider.read().proxyName, "Oslo");
  }

  void latenciesAreMeasured() {
    NodesProgram it;
    const SharedResult<> tested(it.proxies.runGroupDelayTest({"Tokyo", "Europe", "Rome"}));
    for (const char *name : {"Tokyo", "Europe", "Rome"}) QCOMPARE(it.latency(name), 0);
    resultOf(tested.join());
    QCOMPARE(it.latency("Tokyo"), 10);
    QCOMPARE(it.latency("Europe"), 30);
    QCOMPARE(it.latency("Rome"), -1);
    QCOMPARE(it.state.sortNumProvider.read(), 1);
  }

  void latenciesAreMeasuredAfterACrashToo() {
    NodesProgram it;
    kill(it.core.host.session()->processId, SIGKILL);
    QTRY_VERIFY(!it.connection.isCoreConnected());
    resultOf(it.proxies.runGroupDelayTest({"Tokyo"}));
    QCOMPARE(it.latency("Tokyo"), 10);
    QVERIFY(!it.state.isStartProvider.read());
  }

  void aCheckShowsNothingButTheResult() {
    NodesProgram it;
    resultOf(it.proxies.testProxyDelay("Tokyo"));
    it.switchCore({{"nodes", {{"Tokyo", 20}}}});
    const SharedResult<> checked(it.proxies.checkProxyDelay("Tokyo"));
    QCOMPARE(it.latency("Tokyo"), 10);
    resultOf(checked.join());
    QCOMPARE(it.latency("Tokyo"), 20);
    it.switchCore({{"nodes", {{"Tokyo", -1}}}});
    resultOf(it.proxies.checkProxyDelay("Tokyo"));
    QCOMPARE(it.latency("Tokyo"), -1);

    QObject viewer;
    bool seesMore = false;
    it.state.delayDataSourceProvider.listen(&viewer, [&](const auto &, const auto &) { seesMore = true; });
    resultOf(it.proxies.checkProxyDelay("Tokyo"));
    QVERIFY(!seesMore);  // it is as dead as before
  }

  // Some sellers leave a blank behind a name.
  void aNameIsTakenAsItIs() {
    NodesProgram it(R"(
proxies: [{name: "Oslo ", type: ss, server: a.test, port: 1}]
proxy-groups: [{name: Nodes, type: select, proxies: ["Oslo "]}]
rules: ["MATCH,Nodes"]
)");
    it.switchCore({{"nodes", {{"Oslo ", 30}}}});
    resultOf(it.proxies.testProxyDelay("Oslo "));
    const CurrentGroup current(it.state, it.connection, it.proxies);
    QCOMPARE(it.latency(current.usedProvider.read().proxyName), 30);
  }

  void aRunningTestEndsWithTheCore() {
    NodesProgram it;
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
