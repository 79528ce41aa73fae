#include "connection.h"

#include <signal.h>
#include <sys/resource.h>

#include <QNetworkProxy>
#include <QNetworkReply>
#include <QTcpServer>
#include <QTcpSocket>

#include "core_control.h"
#include "core_groups.h"
#include "core_inputs.h"
#include "profile_list.h"
#include "proxy_groups.h"
#include "sandbox_core.h"

using namespace std::chrono_literals;

static const QByteArray profileText = R"(
proxies: [{name: Tokyo, type: ss, server: a.test, port: 1}, {name: Oslo, type: ss, server: b.test, port: 1}]
proxy-groups: [{name: Nodes, type: select, proxies: [Tokyo, Oslo]}]
rules: ["MATCH,Nodes"]
)";

// A page on the net, and all that the program needs to lead there.
class Connected {
 public:
  explicit Connected(const QByteArray &profile = profileText) {
    m_page.listen(QHostAddress::LocalHost);
    QObject::connect(&m_page, &QTcpServer::newConnection, [this] {
      QTcpSocket *visitor = m_page.nextPendingConnection();
      QObject::connect(visitor, &QTcpSocket::readyRead, [visitor] {
        visitor->readAll();
        visitor->write("HTTP/1.1 200 OK\r\nContent-Length: 5\r\nConnection: close\r\n\r\nhello");
      });
    });
    replaceFile(core.paths.profileConfigPath(7), profile);
    state.initProvider.set(true);
    state.profilesProvider.set({{.id = 7, .label = "Test"}});
    state.currentProfileIdProvider.set(7);
    state.patchClashConfigProvider.update([](PatchClashConfig &settings) { settings.mixedPort = freePort(); });
    QObject::connect(&connection, &SetupActionController::connectionFailed, [this](const auto &failure, int) {
      failures.append(QString::fromStdString(coreFailureFields(failure)["error"]));
    });
    QObject::connect(&core.host, &CoreProcessHost::sessionFailed,
                     [this] { state.coreStatusProvider.set(CoreStatus::disconnected); });
    resultOf(control.start());
  }

  static int freePort() {
    QTcpServer server;
    server.listen(QHostAddress::LocalHost);
    return server.serverPort();
  }

  // What a browser gets through the program.
  QByteArray load(int port) {
    QNetworkAccessManager browser;
    browser.setProxy(QNetworkProxy(QNetworkProxy::HttpProxy, "127.0.0.1", port));
    QNetworkReply *reply = browser.get(QNetworkRequest("http://127.0.0.1:" + QString::number(m_page.serverPort())));
    if (!QTest::qWaitFor([reply] { return reply->isFinished(); }, 5000)) return "silence";
    return reply->readAll();
  }
  QByteArray load() { return load(port()); }
  int port() const { return state.patchClashConfigProvider.read().mixedPort; }

  // The user allows it; the core has the right from its next start on.
  QCoro::Task<bool> authorizeTun(bool requested) {
    if (!requested || state.authorizedTunEnableProvider.read() == TunAuthorizationState::authorized) co_return true;
    state.authorizedTunEnableProvider.set(TunAuthorizationState::authorized);
    replaceFile(
        core.file("mac.json"),
        dumpJson({{"privileged", Json::array({QDir::cleanPath(QDir().absoluteFilePath(core.host.executable()))})}}));
    co_return false;
  }

  // As the user sees it.
  QString shown() const {
    if (state.connectionPendingProvider.read()) return "connecting";
    return state.isStartProvider.read() ? "connected" : "off";
  }
  QByteArray document() const { return readFile(core.paths.coreConfigFilePath()).value_or("none"); }
  QStringList nodes() {
    resultOf(groups.updateGroups());
    const Group *found = findGroupByName(state.groupsProvider.read(), "Nodes");
    QStringList names;
    for (const Proxy &node : found ? found->all : QList<Proxy>()) names.append(node.name);
    return names;
  }

 private:
  QTcpServer m_page;

 public:
  SandboxCore core;
  const CoreApi api{core.host, core.client, core.paths, {.setup = 1s, .queued = 1s}};
  AppState state{Config()};
  AppDatabase database{core.paths};
  ProfileList profiles{state, database};
  CoreActionController control{state, core.paths, api, {core.file("shipped"), CommandRunner(core.file("tools"))}, {}};
  CoreGroups groups{state, api};
  CoreInputs inputs{state, core.paths, OverrideScripts(core.paths), "http://test/204",
                    [this](qint64 id) { return api.getConfig(id); }};
  SetupActionController connection{
      {state,
       database,
       profiles,
       core.paths,
       api,
       control,
       groups,
       inputs,
       {.authorizeTun = [this](bool requested, Wanted) { return authorizeTun(requested); }}},
      {.stage = 3s, .settle = 1ms}};
  QStringList failures;
};

class ConnectionTest : public QObject {
  Q_OBJECT
 private slots:
  void initTestCase() { signal(SIGXFSZ, SIG_IGN); }

  void aPressLeadsThroughTheNodeAndAnotherOneEndsIt() {
    Connected it;
    resultOf(it.connection.toggleConnection());
    QCOMPARE(it.shown(), "connected");
    QCOMPARE(it.load(), QByteArray("hello"));
    QTRY_VERIFY(it.state.totalTrafficProvider.read().down > 0);
    QCOMPARE(it.connection.appliedMatchExit(), "Nodes");

    resultOf(it.connection.toggleConnection());
    QCOMPARE(it.shown(), "off");
    QVERIFY(it.load() != "hello");
    QCOMPARE(it.state.totalTrafficProvider.read(), Traffic());
    QCOMPARE(it.state.trafficsProvider.read().items().size(), 0);
  }

  void aRunningConnectionFollowsModeAndPort() {
    Connected it;
    resultOf(it.connection.requestConnection(true));
    const int former = it.port(), next = Connected::freePort();
    it.state.patchClashConfigProvider.update([&](PatchClashConfig &settings) {
      settings.mixedPort = next;
      settings.mode = Mode::direct;
    });
    QTRY_COMPARE(it.load(next), QByteArray("hello"));
    QVERIFY(it.load(former) != "hello");
    QCOMPARE(it.core.argumentsOf("updateConfig")["mode"], "direct");
    QCOMPARE(it.shown(), "connected");
  }

  // Whatever goes wrong on the way, the button tells the truth, and the next press works.
  void aFailedConnectionIsNone_data() {
    QTest::addColumn<QByteArray>("switches");
    const auto row = [](const char *name, const QByteArray &switches) { QTest::newRow(name) << switches; };
    row("the profile is refused", R"({"errors":{"getConfig":{"code":"config_invalid","message":"no"}}})");
    row("the document is refused", R"({"answers":{"setupConfig":"no"}})");
    row("nothing is accepted once", R"({"answers":{"setupConfig":["no","no"]}})");
    row("the port is taken", R"({"errors":{"startListener":{"code":"listener_not_ready","message":"no"}}})");
    row("the listener says no", R"({"answers":{"startListener":false}})");
    row("the port stays closed", R"({"answers":{"startListener":true},"silent":["startListener"]})");
  }
  void aFailedConnectionIsNone() {
    QFETCH(QByteArray, switches);
    Connected it;
    it.core.switchTo(switches);
    resultOf(it.connection.toggleConnection());
    QCOMPARE(it.shown(), "off");
    QCOMPARE(it.failures.size(), 1);
    QVERIFY(!it.state.networkSettingProvider.read().systemProxy);

    it.core.switchTo("{}");
    resultOf(it.connection.toggleConnection());
    QCOMPARE(it.shown(), "connected");
    QCOMPARE(it.load(), QByteArray("hello"));
  }

  // A new document that breaks the core doesn't cost the connection.
  void theFormerDocumentComesBack_data() {
    QTest::addColumn<QByteArray>("switches");
    QTest::newRow("refused") << QByteArray(R"({"answers":{"setupConfig":["no",null]}})");
    QTest::newRow("fails") << QByteArray(R"({"errors":{"setupConfig":[{"code":"x","message":"no"},null]}})");
  }
  void theFormerDocumentComesBack() {
    QFETCH(QByteArray, switches);
    Connected it;
    resultOf(it.connection.requestConnection(true));
    const QByteArray before = it.document();
    replaceFile(it.core.paths.profileConfigPath(7), QByteArray(profileText).replace("Oslo", "Rome"));
    it.core.switchTo(switches);
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(it.connection.applyConfiguration({})));
    QCOMPARE(it.document(), before);
    QCOMPARE(it.nodes(), QStringList({"Tokyo", "Oslo"}));
    QCOMPARE(it.shown(), "connected");
    QCOMPARE(it.load(), QByteArray("hello"));
    QVERIFY(it.state.networkSettingProvider.read().systemProxy);

    resultOf(it.connection.applyConfiguration({}));
    QCOMPARE(it.nodes(), QStringList({"Tokyo", "Rome"}));
  }

  void aFullDiskLeavesTheFileAndTheConnection() {
    Connected it;
    resultOf(it.connection.requestConnection(true));
    const QByteArray before = it.document();
    replaceFile(it.core.paths.profileConfigPath(7), QByteArray(profileText).replace("Oslo", "Rome"));
    {
      rlimit limit{};
      getrlimit(RLIMIT_FSIZE, &limit);
      const rlimit full{100, limit.rlim_max};
      setrlimit(RLIMIT_FSIZE, &full);
      const auto room = qScopeGuard([&] { setrlimit(RLIMIT_FSIZE, &limit); });
      QVERIFY_THROWS_EXCEPTION(std::system_error, resultOf(it.connection.applyConfiguration({})));
    }
    QCOMPARE(it.document(), before);
    QCOMPARE(it.shown(), "connected");
    QCOMPARE(it.load(), QByteArray("hello"));
  }

  void whatDidNotChangeIsLeftAlone() {
    Connected it;
    resultOf(it.connection.applyConfiguration({}));
    const QDateTime written = QFileInfo(it.core.paths.coreConfigFilePath()).lastModified();
    resultOf(it.connection.applyConfiguration({}));
    QCOMPARE(it.core.calls().count("setupConfig"), 1);
    QCOMPARE(QFileInfo(it.core.paths.coreConfigFilePath()).lastModified(), written);

    resultOf(it.control.restartCore());  // it has no document now
    resultOf(it.connection.applyConfiguration({}));
    QCOMPARE(it.core.calls().count("setupConfig"), 2);
  }

  void aHundredPressesEndInWhatTheLastOneWanted() {
    Connected it;
    bool wanted = false;
    quint32 seed = 12345;
    for (int press = 0; press < 100; ++press) {
      seed = seed * 1664525 + 1013904223;
      wanted = !wanted;
      detach(it.connection.requestConnection(wanted));
      if (seed >> 30) QTest::qWait(seed >> 26);
    }
    if (!wanted) detach(it.connection.requestConnection(wanted = true));
    QTRY_COMPARE_WITH_TIMEOUT(it.shown(), "connected", 20000);
    QCOMPARE(it.load(), QByteArray("hello"));
    resultOf(it.connection.requestConnection(false));
    QVERIFY(it.load() != "hello");
    QCOMPARE(it.failures, QStringList());
  }

  void aCoreThatEndsEndsTheConnection() {
    Connected it;
    resultOf(it.connection.requestConnection(true));
    kill(it.core.host.session()->processId, SIGKILL);
    QTRY_COMPARE(it.shown(), "off");
    resultOf(it.connection.toggleConnection());
    QCOMPARE(it.load(), QByteArray("hello"));
  }

  void aCoreThatHangsIsEndedByTheNextPress() {
    Connected it;
    resultOf(it.connection.requestConnection(true));
    it.core.switchTo(R"({"errors":{"stopListener":{"code":"x","message":"no"}}})");
    resultOf(it.connection.requestConnection(false));
    QCOMPARE(it.shown(), "off");
    QVERIFY(it.load() != "hello");
    it.core.switchTo("{}");
    resultOf(it.connection.requestConnection(true));
    QCOMPARE(it.load(), QByteArray("hello"));
  }

  void noConnectionOnAWifiWhereTheUserWantsNone() {
    Connected it;
    it.state.excludeSSIDsProvider.set({"Campus"});
    resultOf(it.connection.requestConnection(true));
    it.state.currentSSIDProvider.set("Campus");
    QTRY_VERIFY(it.load() != "hello");
    it.state.currentSSIDProvider.set("Home");
    QTRY_COMPARE(it.shown(), "connected");
    QCOMPARE(it.load(), QByteArray("hello"));
  }

  void aNetworkThatComesBackRepairsTheConnection() {
    Connected it;
    resultOf(it.connection.requestConnection(true));
    for (const bool available : {true, true, false}) resultOf(it.connection.handlePhysicalAvailability(available));
    QVERIFY(!it.core.calls().contains("resetConnections"));
    resultOf(it.connection.handlePhysicalAvailability(true));
    QVERIFY(it.core.calls().contains("resetConnections"));
  }

  // The core that runs was started before it got its rights.
  void tunRestartsTheCoreOnce_data() {
    QTest::addColumn<bool>("whileConnected");
    QTest::newRow("with the connection") << false;
    QTest::newRow("later") << true;
  }
  void tunRestartsTheCoreOnce() {
    QFETCH(bool, whileConnected);
    Connected it;
    if (whileConnected) resultOf(it.connection.requestConnection(true));
    it.state.patchClashConfigProvider.update([](PatchClashConfig &settings) { settings.tun.enable = true; });
    if (!whileConnected) resultOf(it.connection.requestConnection(true));

    const auto isTunOn = [&] { return it.document().contains("enable: true\n  device"); };
    QTRY_VERIFY_WITH_TIMEOUT(it.shown() == "connected" && isTunOn(), 10000);
    QCOMPARE(it.core.calls().count("initClash"), 2);
    QCOMPARE(it.load(), QByteArray("hello"));
    QCOMPARE(it.failures, QStringList());
  }

  void restartsAskedForTogetherAreOne() {
    Connected it;
    resultOf(it.connection.requestConnection(true));
    const SharedResult<> first(it.connection.restartAndRestore()), second(it.connection.restartAndRestore());
    for (const auto &restart : {first, second}) resultOf(restart.join());
    QCOMPARE(it.core.calls().count("initClash"), 2);
    QCOMPARE(it.shown(), "connected");
    QCOMPARE(it.load(), QByteArray("hello"));
  }
};
QTEST_GUILESS_MAIN(ConnectionTest)
#include "connection_test.moc"
