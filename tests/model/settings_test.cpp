#include <QTest>

#include "settings_defaults.h"

const DeploymentSettings deployment{.defaultTestUrl = "https://test/generate_204",
                                    .bypassDomains = {"*a.cn", "*b.cn", "*c.cn", "d.cn", "*e.cn"},
                                    .dnsOverHttps = {"https://first/dns-query", "https://second/dns-query"},
                                    .nameserverPolicy = {{"search.cn", "114.114.114.114"}},
                                    .geoData = "https://geo/"};

Config read(const QByteArray &json) { return fromJson(parseJson(json), storedConfigDefaults(deployment)); }

class SettingsTest : public QObject {
  Q_OBJECT
 private slots:
  void anEmptyObjectIsTheDefaultButForThePort() {
    Config expected = defaultConfig(deployment);
    QCOMPARE(expected.patchClashConfig.mixedPort, 17980);
    expected.patchClashConfig.mixedPort = 7890;
    QCOMPARE(read("{}"), expected);
  }

  void theDeploymentFillsTheDefaults() {
    const Config config = defaultConfig(deployment);
    QCOMPARE(config.networkProps.bypassDomain.size(), 33);
    QCOMPARE(config.networkProps.bypassDomain.mid(14, 3), QStringList({"169.254.*", "172.16.*", "172.17.*"}));
    const Dns &dns = config.patchClashConfig.dns;
    QCOMPARE(dns.proxyServerNameserver, QStringList("https://first/dns-query"));
    QCOMPARE(toText(dns.nameserverPolicy), "{search.cn: 114.114.114.114, geosite:cn: https://first/dns-query}");
    QCOMPARE(toText(config.patchClashConfig.geoXUrl),
             "{GeoResource.MMDB: https://geo/geoip.metadb, GeoResource.ASN: https://geo/GeoLite2-ASN.mmdb, "
             "GeoResource.GEOIP: https://geo/geoip.dat, GeoResource.GEOSITE: https://geo/geosite.dat}");
  }

  // Each case gives the members that differ from the defaults once the text is read.
  void brokenValuesResetOnlyTheirSection_data() {
    QTest::addColumn<QByteArray>("stored");
    QTest::addColumn<QByteArray>("changes");
    const auto row = [](const char *name, const char *stored, const char *changes) {
      QTest::newRow(name) << QByteArray(stored) << QByteArray(changes);
    };
    row("unknown dashboard card", R"({"appSettingProps":{"autoRun":true,"dashboardWidgets":["networkSpeed","clock"]}})",
        R"({"appSettingProps":{"autoRun":true}})");
    row("broken app setting", R"({"appSettingProps":{"silentLaunch":true,"autoRun":"yes"}})", "{}");
    row("unknown theme mode", R"({"themeProps":{"pureBlack":true,"themeMode":"night"}})", "{}");
    row("unknown TUN stack", R"({"patchClashConfig":{"ipv6":true,"tun":{"enable":true,"stack":"none"}}})",
        R"({"patchClashConfig":{"ipv6":true}})");
    row("unknown process mode", R"({"patchClashConfig":{"find-process-mode":"strict"}})", "{}");
    row("older keys of geo files", R"({"patchClashConfig":{"geox-url":{"geo-ip":"a"}}})",
        R"({"patchClashConfig":{"geox-url":{"geoip":"a"}}})");
  }
  void brokenValuesResetOnlyTheirSection() {
    QFETCH(QByteArray, stored);
    QFETCH(QByteArray, changes);
    Json expected = storedConfigDefaults(deployment);
    expected.merge_patch(parseJson(changes));
    if (changes.contains("geox")) expected["patchClashConfig"]["geox-url"] = {{"geoip", "a"}};
    QCOMPARE(dumpJson(read(stored)), dumpJson(expected));
  }

  void otherBrokenValuesFail_data() {
    QTest::addColumn<QByteArray>("stored");
    QTest::addColumn<QString>("place");
    QTest::newRow("network") << QByteArray(R"({"networkProps":{"systemProxy":"yes"}})") << "networkProps.systemProxy";
    QTest::newRow("WebDAV without address") << QByteArray(R"({"davProps":{"user":"u"}})") << "davProps.uri";
    QTest::newRow("hot key without action")
        << QByteArray(R"({"hotKeyActions":[{"key":65}]})") << "hotKeyActions.action";
    QTest::newRow("mode") << QByteArray(R"({"patchClashConfig":{"mode":"Rule"}})") << "patchClashConfig.mode";
    QTest::newRow("geo file") << QByteArray(R"({"patchClashConfig":{"geox-url":{"x":"a"}}})")
                              << "patchClashConfig.geox-url";
  }
  void otherBrokenValuesFail() {
    QFETCH(QByteArray, stored);
    QFETCH(QString, place);
    try {
      read(stored);
      QFAIL("it was read");
    } catch (const FormatError &error) {
      QCOMPARE(error.place(), place);
    }
  }

  void aStoredThemeWithoutColourHasNone() {
    QVERIFY(read("{}").themeProps.primaryColor);
    QVERIFY(!read(R"({"themeProps":{"pureBlack":true}})").themeProps.primaryColor);
    QCOMPARE(read(R"({"themeProps":{"primaryColor":4278190335}})").themeProps.primaryColor, 0xFF0000FF);
  }

  void passwordsOfChainProxiesAreReadButNotWritten() {
    const auto proxy = fromJson<ChainProxyConfig>(
        parseJson(R"({"name":"n","protocol":"ssh","server":"s","port":1080,"username":null,"password":"pa55"})"));
    QCOMPARE(proxy, (ChainProxyConfig{.name = "n", .server = "s", .port = 1080, .password = "pa55"}));
    QCOMPARE(dumpJson(proxy), R"({"name":"n","protocol":"socks5","server":"s","port":1080,"username":""})");
  }

  void hotKeysHoldEachModifierOnce() {
    const auto hotKey =
        fromJson<HotKeyAction>(parseJson(R"({"action":"tun","key":65.0,"modifiers":["shift","shift"]})"));
    QCOMPARE(dumpJson(hotKey), R"({"action":"tun","key":65,"modifiers":["shift"]})");
    QCOMPARE(dumpJson(HotKeyAction{HotAction::view}), R"({"action":"view","key":null,"modifiers":[]})");
  }

  void theCoreGetsItsOwnRoutes() {
    const Tun stored{.enable = true, .device = "utun7", .routeAddress = {"10.0.0.0/8"}};
    QCOMPARE(effectiveTun(stored), (Tun{.enable = true, .device = "utun7", .autoRoute = true}));
  }
};
QTEST_GUILESS_MAIN(SettingsTest)
#include "settings_test.moc"
