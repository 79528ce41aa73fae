/*
 * Checks how the program learns which nodes are up and when it forgets it. Nodes are loaded for
 * the published session, from the gateway or the account API depending on the account, and
 * statusOf() then looks a node up by name. The clock is a field that the tests move, and requests
 * counted at the sandbox show whether a load was answered from memory. The last test feeds the
 * parser directly.
 */
#include "backend_nodes.h"

#include "../backend/backend_client.h"
#include "../backend/sandbox_session.h"

using namespace std::chrono_literals;

class BackendNodesTest : public QObject {
  Q_OBJECT

  struct Program : BackendClient {
    explicit Program(const SandboxBackend &sandbox) : BackendClient(sandbox.deployment) {}

    void signIn(const QString &email) { app.publishSession(openSession(backend, email)); }
    QString statusOf(const QString &node) const { return nameOf(nodes.statusOf(node)); }

    std::chrono::system_clock::time_point now = std::chrono::system_clock::now();
    BackendNodes nodes{state, app, {backend.api, backend.gateway}, [this] { return now; }};
  };

  // The two ways of asking leave different traces, a path for the account API and an operation for
  // the gateway.
  static qsizetype timesAsked(const SandboxBackend &sandbox) {
    const QList<Json> requests = sandbox.requests();
    return std::count_if(requests.begin(), requests.end(), [](const Json &request) {
      return request["path"] == "/api/v1/user/server/fetch" || dumpJson(request).contains("get_nodes");
    });
  }

 private slots:
  void tellsWhichNodesAreUp_data() {
    QTest::addColumn<QString>("email");
    QTest::newRow("gateway") << "secure@tarsil.test";
    QTest::newRow("account API") << "classic@tarsil.test";
  }
  void tellsWhichNodesAreUp() {
    QFETCH(const QString, email);
    const SandboxBackend sandbox;
    Program it(sandbox);
    it.signIn(email);
    QCOMPARE(it.statusOf("香港 01"), "unknown");
    // Both loads start before either is awaited, so they share one request, as the count of 1
    // below confirms.
    const SharedResult<bool> first(it.nodes.loadNodesForSession()), second(it.nodes.loadNodesForSession());
    QVERIFY(resultOf(first.join()) && resultOf(second.join()));
    QCOMPARE(it.statusOf("香港 01"), "online");
    for (const ServerNode &node : it.nodes.backendNodesProvider.read()->nodes())
      if (!node.online) QCOMPARE(it.statusOf(node.name), "offline");

    // After 29 seconds the list is still fresh enough; only the forced load asks again.
    it.now += 29s;
    QVERIFY(resultOf(it.nodes.loadNodesForSession()));
    QCOMPARE(timesAsked(sandbox), 1);
    QVERIFY(resultOf(it.nodes.loadNodesForSession({.force = true})));
    QCOMPARE(timesAsked(sandbox), 2);

    // Both ways of asking fail, so the same lines serve either row.
    sandbox.change(
        {{"answers", {{"/api/v1/user/server/fetch", {{"status", 503}}}, {"op:get_nodes", {{"status", 503}}}}}});
    QVERIFY(!resultOf(it.nodes.loadNodesForSession({.force = true})));
    // A failed load drops the earlier list: the node is unknown again instead of being shown as
    // online on old evidence.
    QCOMPARE(it.statusOf("香港 01"), "unknown");
  }

  void neverThoseOfAnotherAccount() {
    const SandboxBackend sandbox;
    Program it(sandbox);
    // Without a session the load reports false and doesn't throw.
    QVERIFY(!resultOf(it.nodes.loadNodesForSession()));
    it.signIn("secure@tarsil.test");
    sandbox.change({{"answers", {{"op:get_nodes", {{{"delay", 300}}}}}}});
    const SharedResult<bool> late(it.nodes.loadNodesForSession());
    // The request has to be under way before the session is cleared, so that its answer arrives
    // for an account that is gone.
    QTRY_COMPARE(timesAsked(sandbox), 1);
    it.app.clearSession();
    QVERIFY(!resultOf(late.join()));
    QVERIFY(it.nodes.backendNodesProvider.read()->nodes().isEmpty());
  }

  void readsWhatServersWrite_data() {
    QTest::addColumn<Json>("entry");
    QTest::addColumn<ServerNode>("node");
    // The name is trimmed for the node, but the raw entry keeps it as it was sent. Fields that a
    // row leaves out are expected to have their defaults.
    const auto row = [](const char *name, const Json &entry, ServerNode node) {
      node.name = "A";
      node.raw = {entry};
      node.raw.value["name"] = " A ";
      QTest::newRow(name) << node.raw.value << node;
    };
    row("as it should be", {{"id", 17}, {"rate", 1.5}, {"tags", {"HK", "IEPL"}}, {"is_online", true}},
        {.id = 17, .rate = 1.5, .tags = {"HK", "IEPL"}, .online = true});
    // Tags in one text are split at commas, trimmed and freed of duplicates, so "a, b,a" gives a
    // and b.
    row("as text", {{"id", "17"}, {"rate", "1.5"}, {"tags", "a, b,a"}, {"is_online", "1"}},
        {.id = 17, .rate = 1.5, .tags = {"a", "b"}, .online = true});
    // The id is cut off to 17 and an unreadable rate keeps its default. As `tags` is null, `tag`
    // is used, a JSON list in a text whose null and duplicate are dropped. The text "true" doesn't
    // count as online.
    row("otherwise",
        {{"id", 17.9}, {"rate", "fast"}, {"tags", nullptr}, {"tag", R"(["x",null,"x"])"}, {"is_online", "true"}},
        {.id = 17, .tags = {"x"}});
  }
  void readsWhatServersWrite() {
    QFETCH(Json, entry);
    QFETCH(ServerNode, node);
    // Next to the good entry stand one with a blank name and one that isn't an object. They are
    // skipped by default, but make the strict call with `true` fail.
    const Json reply{{"data", {entry, {{"name", " "}}, "nonsense"}}};
    QCOMPARE(parseServerNodeList({}, reply), QList{node});
    QVERIFY_THROWS_EXCEPTION(XboardAuthException, parseServerNodeList({}, reply, true));
    // A missing list is an error even without the strict flag, so it can't be mistaken for an
    // account without nodes.
    QVERIFY_THROWS_EXCEPTION(XboardAuthException, parseServerNodeList({}, {{"data", nullptr}}));
  }
};
QTEST_MAIN(BackendNodesTest)
#include "backend_nodes_test.moc"
