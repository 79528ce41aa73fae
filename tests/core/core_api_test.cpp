#include "core_api.h"
#include "core_inputs.h"
#include "sandbox_core.h"
#include "settings_defaults.h"

using namespace std::chrono_literals;

static QStringList events;

constexpr char chainProxy[] = R"({"appSettingProps":{"activeChainProxyName":"Home",
  "chainProxies":[{"name":"Home","protocol":"socks5","server":"192.0.2.9","port":1080}]}})";

constexpr char silent[] = R"({"silent":["setupConfig","updateConfig","changeProxy","getProxies","startListener",
  "getExternalProviders","asyncTestDelay"]})";

class CoreApiTest : public QObject {
  Q_OBJECT
 private slots:
  void initTestCase() {
    setLogSink([](const Log &line) { events.append(line.payload); });
    QDir().mkpath(m_core.paths.profilesDirectoryPath());
    resultOf(m_core.api.start());
    QVERIFY(resultOf(m_core.api.initCore(14)));
  }

  void whatAnAnswerMeans_data() {
    QTest::addColumn<QByteArray>("switches");
    QTest::addColumn<std::function<QString()>>("call");
    QTest::addColumn<QString>("outcome");
    const auto row = [](const char *name, const QByteArray &switches, const QString &outcome, auto call) {
      QTest::newRow(name) << switches << std::function<QString()>([=] { return ended(call); }) << outcome;
    };
    const CoreApi &api = m_core.api;
    row("traffic", R"({"answers":{"getTraffic":{"up":5}}})", "Traffic(up: 5.0, down: 0.0)",
        [&] { return api.getTraffic(true); });
    row("no providers", "{}", "[]", [&] { return api.getExternalProviders(); });
    row("no such provider", "{}", "null", [&] { return api.getExternalProvider("x"); });
    row("more than 32 bits", R"({"answers":{"getMemory":5000000000}})", "5000000000", [&] { return api.getMemory(); });
    row("not what was asked for", R"({"answers":{"getMemory":"much"}})", "FormatError",
        [&] { return api.getMemory(); });
    row("refused", R"({"errors":{"getMemory":{"code":"c","message":"m"}}})", "CoreMethodException(c, m, null)",
        [&] { return api.getMemory(); });

    const CoreApi &hurried = m_hurried;
    row("silent setup", silent, "Core method setupConfig timed out", [&] { return hurried.setupConfig({}); });
    row("silent update", silent, "Core method updateConfig timed out", [&] { return hurried.updateConfig({}); });
    row("silent change", silent, "Core method changeProxy timed out", [&] { return hurried.changeProxy({}); });
    row("silent groups", silent, "Core method getProxies timed out", [&] { return hurried.getProxies(); });
    row("silent listener", silent, "false", [&] { return hurried.startListener(); });
    row("silent providers", silent, "[]", [&] { return hurried.getExternalProviders(); });
    row("silent test", silent,
        "CoreMethodException(delay_test_unavailable, The Core did not return a delay-test result, null)",
        [&] { return hurried.asyncTestDelay("https://test/", "Tokyo"); });
  }
  void whatAnAnswerMeans() {
    QFETCH(QByteArray, switches);
    QFETCH(std::function<QString()>, call);
    m_core.switchTo(switches);
    QTEST(call(), "outcome");
    m_core.switchTo("{}");
  }

  void aListenerThatCantStartIsRecordedOnce() {
    m_core.switchTo(R"({"errors":{"startListener":{"code":"listener_not_ready","message":"m","details":{"port":1}}}})");
    events.clear();
    QVERIFY(ended([this] { return m_core.api.startListener(); }).contains("listener_not_ready"));
    QCOMPARE(events.filter("core.listener.failed"),
             QStringList(R"([DIAG] core.listener.failed {"operation":"startListener","details":{"port":1}})"));
    m_core.switchTo("{}");
  }

  // From the profile as the core reads it to the groups that it reports.
  void aProfileGoesThroughTheCoreAndBack() {
    m_core.switchTo(R"({"hosts":{"nodes.example.com":"127.0.0.1:1"}})");
    const DeploymentSettings deployment{.defaultTestUrl = "https://test.example.com/204"};
    AppState state(fromJson<Config>(parseJson(chainProxy), storedConfigDefaults(deployment)));
    state.profilesProvider.set({{.id = 7}});
    replaceFile(m_core.paths.profileConfigPath(7), readFile(QFINDTESTDATA("core_config/profile.yaml")).value());

    const OverrideScripts scripts(m_core.paths);
    const auto read = [this](qint64 id) { return m_core.api.getConfig(id); };
    const CoreInputs inputs(state, m_core.paths, scripts, deployment.defaultTestUrl, read);
    const GeneratedCoreConfig made =
        resultOf(inputs.prepareCoreConfigInputs(state.patchClashConfigProvider.read(), {.profileId = 7}));
    replaceFile(m_core.paths.coreConfigFilePath(), made.documentText);
    QCOMPARE(resultOf(m_core.api.validateConfig(m_core.paths.coreConfigFilePath())), "");
    QCOMPARE(resultOf(m_core.api.setupConfig({})), "");

    const CoreProxiesResponse nodes = resultOf(m_core.api.getProxies());
    m_core.switchTo("{}");
    QVERIFY(nodes.all.contains("Tokyo: #2"));
    QCOMPARE(nodes.proxies.find("Tokyo: #2")->value["name"], "Tokyo: #2");
  }

 private:
  template <class Call>
  static QString ended(const Call &call) {
    try {
      const auto value = resultOf(call());
      if constexpr (requires { value.proxies; })
        return "groups";
      else
        return toText(value);
    } catch (const FormatError &) {
      return "FormatError";
    } catch (const std::exception &failure) {
      return failure.what();
    }
  }

  SandboxCore m_core;
  CoreApi m_hurried{m_core.host, m_core.client, m_core.paths, {50ms, 50ms, 50ms, 50ms}};
};
QTEST_GUILESS_MAIN(CoreApiTest)
#include "core_api_test.moc"
