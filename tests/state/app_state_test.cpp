#include "app_state.h"
#include "records/settings.h"

#include <QTest>

#include "proxy_groups.h"

static Group selector(const QString &name, const QStringList &members, const QString &now = {}) {
  Group group{.now = now, .name = name};
  for (const QString &member : members) group.all.append({.name = member});
  return group;
}

static QStringList namesOf(const QList<Group> &groups) {
  QStringList names;
  for (const Group &group : groups) names.append(group.name);
  return names;
}

class AppStateTest : public QObject {
  Q_OBJECT
 private slots:
  void holdsTheSettingsItWasGiven() {
    const Config config{.currentProfileId = 7,
                        .hotKeyActions = {{HotAction::view}},
                        .davProps = DAVProps{.uri = "u"},
                        .themeProps = {.pureBlack = true},
                        .excludeSSIDs = {"Cafe"}};
    AppState state(config);
    int changes = 0;
    state.configProvider.listen(this, [&](const Config &, const Config &) { ++changes; });
    QCOMPARE(state.configProvider.read(), config);

    state.themeSettingProvider.set({.pureBlack = true});
    QCOMPARE(changes, 0);
    state.currentProfileIdProvider.set({});
    QCOMPARE(changes, 1);
    QCOMPARE(state.configProvider.read().currentProfileId, std::nullopt);
  }

  void theViewModeFollowsTheWidth_data() {
    QTest::addColumn<double>("width");
    QTest::addColumn<ViewMode>("mode");
    QTest::addColumn<double>("topOffset");
    QTest::newRow("before the first layout") << 0.0 << ViewMode::mobile << 84.0;
    QTest::newRow("last narrow width") << 600.0 << ViewMode::mobile << 84.0;
    QTest::newRow("wider") << 600.5 << ViewMode::laptop << 56.0;
    QTest::newRow("last middle width") << 840.0 << ViewMode::laptop << 56.0;
    QTest::newRow("wide") << 840.5 << ViewMode::desktop << 56.0;
  }
  void theViewModeFollowsTheWidth() {
    QFETCH(double, width);
    AppState state({}, {.osVersion = 11});
    state.viewSizeProvider.set({width, 500});
    QTEST(state.viewModeProvider.read(), "mode");
    QTEST(state.overlayTopOffsetProvider.read(), "topOffset");
    QCOMPARE(AppState(Config(), {.osVersion = 10}).overlayTopOffsetProvider.read(), 56.0);
  }

  void aSuspendedWifiTurnsOnlyTheSystemProxyOff() {
    AppState state({.excludeSSIDs = {"Cafe"}});
    state.runTimeProvider.set(0);
    QVERIFY(state.proxyStateProvider.read().isStart);

    state.currentSSIDProvider.set("Cafe");

    QVERIFY(!state.proxyStateProvider.read().isStart);
    QVERIFY(state.trayStateProvider.read().isStart);
  }

  void localAddressesAlwaysBypassTheProxy() {
    AppState state({.networkProps = {.bypassDomain = {"172.2*", "+.own.com", "*.рф", "localhost", "own.com "}}});
    const QStringList domains = state.proxyStateProvider.read().bypassDomain;
    QCOMPARE(domains.mid(0, 5), (QStringList{"own.com", "*.own.com", "*.xn--p1ai", "localhost", "<local>"}));
    QCOMPARE(domains.size(), 31);
    QCOMPARE(domains.last(), "::1");
  }

  void theModeDecidesWhichGroupsShow() {
    AppState state;
    Group hidden = selector("Hidden", {"A"});
    hidden.hidden = true;
    state.groupsProvider.set({selector("GLOBAL", {"A", chainProxyName, chainProxyName + " 2", chainProxyName + "x"}),
                              hidden, selector("Proxy", {"A", "B"}, "A")});
    const auto setMode = [&](Mode mode) {
      state.patchClashConfigProvider.update([=](PatchClashConfig &settings) { settings.mode = mode; });
    };
    int changes = 0;
    state.currentGroupsStateProvider.listen(this, [&](const auto &, const auto &) { ++changes; });

    QCOMPARE(namesOf(state.currentGroupsStateProvider.read()), QStringList("Proxy"));
    setMode(Mode::global);
    QCOMPARE(namesOf(state.currentGroupsStateProvider.read()), (QStringList{"GLOBAL", "Hidden", "Proxy"}));
    QCOMPARE(state.currentGroupsStateProvider.read().first().all.size(), 2);
    setMode(Mode::direct);
    QCOMPARE(state.currentGroupsStateProvider.read().size(), 0);

    setMode(Mode::rule);
    changes = 0;
    state.groupsProvider.update([](QList<Group> &groups) { groups.last().now = "B"; });
    QCOMPARE(changes, 0);
  }

  void aGroupHasTheLatencyOfTheNodeBehindIt() {
    AppState state({.currentProfileId = 1, .appSettingProps = {.testUrl = "own"}});
    Group automatic = selector("Auto", {"A", "B"}, "B");
    automatic.type = GroupType::URLTest;
    automatic.testUrl = "inner";
    state.groupsProvider.set(
        {selector("Proxy", {"Auto", "A"}, "A"), automatic, selector("X", {"Y"}), selector("Y", {"X"})});
    state.profilesProvider.set({{.id = 1, .selectedMap = {{"Proxy", "Auto"}, {"Auto", "A"}, {"X", "Y"}, {"Y", "X"}}}});
    state.delayDataSourceProvider.set({{"own", {{"A", 40}}}, {"inner", {{"B", 70}}}, {"other", {{"A", 90}}}});

    QCOMPARE(state.delayProvider({"Proxy", ""}).read(), 70);
    QCOMPARE(state.delayProvider({"A", " "}).read(), 40);
    QCOMPARE(state.delayProvider({"A", "other"}).read(), 90);
    QCOMPARE(state.delayProvider({"B", ""}).read(), std::nullopt);
    QCOMPARE(state.realSelectedProxyStateProvider("X").read(), SelectedProxyState());  // a circle

    state.profilesProvider.update([](QList<Profile> &profiles) { profiles.first().selectedMap.insert("Proxy", "A"); });
    QCOMPARE(state.delayProvider({"Proxy", ""}).read(), 40);
    // The subscription has dropped the node.
    state.profilesProvider.update([](QList<Profile> &profiles) { profiles.first().selectedMap.insert("Proxy", "C"); });
    QCOMPARE(state.realSelectedProxyStateProvider("Proxy").read().proxyName, "A");
  }

  void theColoursFollowTheUserThenTheSystem() {
    AppState state({.themeProps = {.primaryColor = 0xFFABD397}});
    const QRgb builtIn = 0xFF08749F, system = 0xFF795548;
    const auto seedOf = [&](const auto &schemes) {
      const ColorScheme scheme = schemes(Brightness::dark).read();
      for (const QRgb seed : {0xFFABD397, builtIn, system})
        if (scheme == colorSchemeOf(seed, SchemeVariant::content, true)) return seed;
      return QRgb();
    };
    QCOMPARE(seedOf(state.genColorSchemeProvider), 0xFFABD397);
    QCOMPARE(seedOf(state.systemColorSchemeProvider), builtIn);
    state.accentColorProvider.set(system);
    QCOMPARE(seedOf(state.systemColorSchemeProvider), system);
    state.themeSettingProvider.update([](ThemeProps &theme) { theme.primaryColor.reset(); });
    QCOMPARE(seedOf(state.genColorSchemeProvider), system);
  }

  void aLoadingMarkStaysForASecond() {
    AppState state;
    LoadingMark &mark = state.loadingProvider(LoadingTag::proxies);
    mark.start();
    mark.stop();
    QTest::qWait(700);
    mark.start();
    QTest::qWait(500);
    QVERIFY(mark.read());
    mark.stop();
    QVERIFY(mark.read());
    QTRY_VERIFY_WITH_TIMEOUT(!mark.read(), 700);
  }
};
QTEST_GUILESS_MAIN(AppStateTest)
#include "app_state_test.moc"
