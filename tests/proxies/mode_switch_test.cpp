#include "mode_switch.h"
#include "records/app_settings.h"

#include "nodes_program.h"
#include "preferences.h"

static const QString ownProxy = chainProxyName;

class ModeSwitchTest : public QObject {
  Q_OBJECT

  struct Modes : NodesProgram {
    Modes() { resultOf(connection.requestConnection(true)); }

    // The traffic's way: what it leaves by, what that is reached through, and the groups.
    QString route() {
      exit();
      QStringList hops;
      for (const Json &hop : way.isEmpty() ? Json::array() : parseJson(way)) hops.append(jsonToText(hop));
      return hops.join(" < ");
    }

    // What the core was asked to change since the last look: "GLOBAL=Oslo", "mode=rule", "document".
    QStringList changes() {
      QStringList found;
      const QList<QByteArray> lines = readFile(core.file("core-calls.jsonl")).value_or("").trimmed().split('\n');
      for (const QByteArray &line : lines.mid(std::exchange(m_seen, lines.size()))) {
        const Json call = parseJson(line), arguments = call["arguments"];
        if (call["method"] == "changeProxy")
          found.append(jsonToText(arguments["group-name"]) + '=' + jsonToText(arguments["proxy-name"]));
        if (call["method"] == "updateConfig") found.append("mode=" + jsonToText(arguments["mode"]));
        if (call["method"] == "setupConfig") found.append("document");
      }
      return found;
    }

    ModeSwitchResult press(Mode mode) { return resultOf(modes.switchOutboundMode(mode)); }
    // Goes on while the core is being told.
    SharedResult<ModeSwitchResult> beginPress(Mode mode) {
      const auto told = [this] { return core.calls().count("updateConfig"); };
      const auto before = told();
      switchCore({{"delays", {{"updateConfig", 200}}}});
      const SharedResult<ModeSwitchResult> pressed(modes.switchOutboundMode(mode));
      if (!QTest::qWaitFor([&] { return told() > before; })) throw std::runtime_error("the core isn't told");
      return pressed;
    }

    void useOwnProxy() {
      state.appSettingProvider.update([](AppSettingProps &settings) {
        settings.chainProxies = {{.name = "Own", .server = "own.test", .port = 8080}};
        settings.activeChainProxyName = "Own";
      });
      resultOf(connection.applyConfiguration({}));
    }

    ModeSwitch modes{tools, proxies, preferences};

   private:
    qsizetype m_seen = 0;
  };

 private slots:
  void theNodeGoesAlongAndTheChoiceComesBack() {
    Modes it;
    it.choose("GLOBAL", "Rome");
    it.choose("Nodes", "Fastest");
    it.changes();
    QCOMPARE(it.press(Mode::global), ModeSwitchResult::switched);
    QCOMPARE(it.changes(), QStringList({"GLOBAL=Tokyo", "mode=global"}));
    QCOMPARE(it.route(), "Tokyo < GLOBAL");
    QCOMPARE(it.state.currentProfileProvider.read()->currentGroupName, "GLOBAL");

    it.switchCore({{"nodes", {{"Tokyo", 90}, {"Oslo", 30}, {"Rome", -1}}}});
    QCOMPARE(it.press(Mode::rule), ModeSwitchResult::switched);
    QCOMPARE(it.changes(), QStringList("mode=rule"));
    QCOMPARE(it.route(), "Oslo < Fastest < Nodes");
    QCOMPARE(it.state.selectedMapProvider.read().value("Nodes"), "Fastest");
    QCOMPARE(it.state.currentProfileProvider.read()->currentGroupName, "Nodes");
    QTest::qWait(700);
    QCOMPARE(it.changes(), QStringList());  // nothing goes to the core twice
  }

  void whatWasChosenInGlobalModeStays() {
    Modes it;
    it.press(Mode::global);
    it.choose("GLOBAL", "Rome");
    QCOMPARE(it.press(Mode::rule), ModeSwitchResult::switched);
    QCOMPARE(it.route(), "Rome < Europe < Nodes");
  }

  void fromDirectModeToo() {
    Modes it;
    it.choose("GLOBAL", "Rome");
    it.choose("Nodes", "Europe");
    it.press(Mode::direct);
    QTRY_COMPARE(it.route(), "DIRECT");
    it.press(Mode::global);
    QCOMPARE(it.route(), "Oslo < GLOBAL");
  }

  void aRefusalLeavesAllAsItWas_data() {
    QTest::addColumn<QByteArray>("answers");
    QTest::addColumn<QStringList>("changes");
    const auto row = [](const char *name, const QByteArray &answers, const QStringList &changes) {
      QTest::newRow(name) << answers << changes;
    };
    row("the first member", R"({"changeProxy":["no"]})", {"Nodes=Europe", "Nodes=Tokyo"});
    row("the second", R"({"changeProxy":[null,"no"]})", {"Nodes=Europe", "Europe=Rome", "Nodes=Tokyo", "Europe=Oslo"});
    row("the mode", R"({"updateConfig":["no"]})",
        {"Nodes=Europe", "Europe=Rome", "mode=rule", "mode=global", "Nodes=Tokyo", "Europe=Oslo"});
    row("its return too", R"({"updateConfig":["no","no"]})",
        {"Nodes=Europe", "Europe=Rome", "mode=rule", "mode=global", "Nodes=Tokyo", "Europe=Oslo", "document"});
  }
  void aRefusalLeavesAllAsItWas() {
    QFETCH(QByteArray, answers);
    QFETCH(QStringList, changes);
    Modes it;
    it.press(Mode::global);
    it.choose("GLOBAL", "Rome");
    const auto profile = it.state.currentProfileProvider.read();
    it.changes();
    it.switchCore({{"answers", parseJson(answers)}});
    it.modes.requestOutboundModeChange(Mode::rule);
    QTRY_COMPARE(it.toast(), qtTrId("modeSwitchFailed"));
    QCOMPARE(it.changes(), changes);
    QCOMPARE(it.mode(), Mode::global);
    QCOMPARE(it.state.currentProfileProvider.read(), profile);
    QCOMPARE(it.inCore("Nodes"), "Tokyo");
    QCOMPARE(it.inCore("Europe"), "Oslo");
    QCOMPARE(it.route(), "Rome < GLOBAL");
  }

  // A press that is overtaken by another one undoes what it did.
  void theLastPressCounts() {
    Modes it;
    it.choose("GLOBAL", "Rome");
    it.changes();
    const auto first = it.beginPress(Mode::global);
    QCOMPARE(it.modes.wantedMode(), Mode::global);
    QCOMPARE(it.press(Mode::rule), ModeSwitchResult::unchanged);
    QCOMPARE(resultOf(first.join()), ModeSwitchResult::cancelled);
    QCOMPARE(it.changes(), QStringList({"GLOBAL=Tokyo", "mode=global", "mode=rule", "GLOBAL=Rome"}));
    QCOMPARE(it.route(), "Tokyo < Nodes");
  }

  void whoDisconnectsStillGetsHisMode() {
    Modes it;
    const auto pressed = it.beginPress(Mode::global);
    resultOf(it.connection.requestConnection(false));
    QCOMPARE(resultOf(pressed.join()), ModeSwitchResult::switched);
    QCOMPARE(it.mode(), Mode::global);
    resultOf(it.connection.requestConnection(true));
    QVERIFY(it.route().endsWith("GLOBAL"));
  }

  void aNodeChosenMeanwhileStays() {
    Modes it;
    it.choose("GLOBAL", "Rome");
    it.changes();
    const auto pressed = it.beginPress(Mode::global);
    it.proxies.onNodeChosen("GLOBAL", "Oslo");
    QCOMPARE(resultOf(pressed.join()), ModeSwitchResult::cancelled);
    QTRY_COMPARE(it.inCore("GLOBAL"), "Oslo");
    QCOMPARE(it.changes(), QStringList({"GLOBAL=Tokyo", "mode=global", "mode=rule", "GLOBAL=Oslo"}));
    QCOMPARE(it.state.selectedMapProvider.read().value("GLOBAL"), "Oslo");
  }

  // A choice reaches the core a moment later, when the way into the mode may have chosen anew.
  void theCoreUsesTheNodeThatIsShown() {
    Modes it;
    it.press(Mode::global);
    it.proxies.onNodeChosen("GLOBAL", "Oslo");
    it.press(Mode::direct);
    it.press(Mode::global);
    const QString shown = it.state.selectedMapProvider.read().value("GLOBAL");
    QTest::qWait(1000);
    QCOMPARE(it.inCore("GLOBAL"), shown);
  }

  void theOwnProxyIsTheLastHopInEveryMode() {
    Modes it;
    it.choose("GLOBAL", "Tokyo");
    it.useOwnProxy();
    QCOMPARE(it.route(), ownProxy + " < Tokyo < Nodes");
    it.choose("Nodes", "Europe");
    QCOMPARE(it.route(), ownProxy + " < Oslo < Europe < Nodes");
    QCOMPARE(it.press(Mode::global), ModeSwitchResult::switched);
    QCOMPARE(it.route(), ownProxy + " < Oslo < GLOBAL");
    const auto resets = it.core.calls().count("resetConnections");
    it.proxies.onNodeChosen("GLOBAL", "Rome");
    QTRY_COMPARE(it.route(), ownProxy + " < Rome < GLOBAL");
    QTRY_COMPARE(it.core.calls().count("resetConnections"), resets + 1);  // what is open follows
    it.press(Mode::direct);
    QTRY_COMPARE(it.route(), "DIRECT");
    QCOMPARE(it.press(Mode::rule), ModeSwitchResult::switched);
    QCOMPARE(it.route(), ownProxy + " < Oslo < Europe < Nodes");
  }

  void alsoAfterAWhileWithoutAnyProxy() {
    Modes it;
    it.useOwnProxy();
    it.press(Mode::direct);
    QTRY_COMPARE(it.route(), "DIRECT");
    QCOMPARE(it.press(Mode::rule), ModeSwitchResult::switched);
    QCOMPARE(it.route(), ownProxy + " < Tokyo < Nodes");
  }

  void alsoWhereNothingWasChosenInGlobalMode() {
    Modes it;
    it.state.patchClashConfigProvider.update([](PatchClashConfig &settings) { settings.mode = Mode::global; });
    it.useOwnProxy();
    QCOMPARE(it.route(), ownProxy + " < Tokyo < Nodes < GLOBAL");
  }

  void aRefusedDocumentLeavesAllAsItWas() {
    Modes it;
    it.useOwnProxy();
    it.choose("Nodes", "Europe");
    const auto profile = it.state.currentProfileProvider.read();
    it.switchCore({{"answers", {{"setupConfig", {"no", nullptr}}}}});
    QCOMPARE(it.press(Mode::global), ModeSwitchResult::failed);
    QCOMPARE(it.mode(), Mode::rule);
    QCOMPARE(it.state.currentProfileProvider.read(), profile);
    QCOMPARE(it.shown(), "connected");
    QCOMPARE(it.route(), ownProxy + " < Oslo < Europe < Nodes");
  }

  void pressesInAnyOrderEndInTheLast_data() {
    QTest::addColumn<bool>("hasOwnProxy");
    QTest::newRow("plain") << false;
    QTest::newRow("with a proxy of the user's own") << true;
  }
  void pressesInAnyOrderEndInTheLast() {
    QFETCH(bool, hasOwnProxy);
    Modes it;
    it.choose("GLOBAL", "Tokyo");
    if (hasOwnProxy) it.useOwnProxy();
    quint32 seed = 4711;
    const auto next = [&](quint32 below) { return (seed = seed * 1664525 + 1013904223) / 65536 % below; };
    for (int round = 0; round < 3; ++round) {
      Mode last = Mode::rule;
      bool isConnected = true;
      for (int press = 0; press < 12; ++press) {
        if (next(3) == 0)
          detach(it.connection.requestConnection(isConnected = !isConnected));
        else
          it.modes.requestOutboundModeChange(last = Mode(next(3)));
        if (next(2)) QTest::qWait(int(next(120)));
      }
      if (!isConnected) detach(it.connection.requestConnection(true));
      QTRY_COMPARE_WITH_TIMEOUT(it.shown(), "connected", 20000);
      const QString route = last == Mode::direct ? "DIRECT"
                                                 : (hasOwnProxy ? ownProxy + " < " : "") + "Tokyo < " +
                                                       (last == Mode::rule ? "Nodes" : "GLOBAL");
      QTRY_COMPARE_WITH_TIMEOUT(it.route(), route, 20000);
      QCOMPARE(it.mode(), last);
      QCOMPARE(it.toast(), "");
    }
  }
};
QTEST_MAIN(ModeSwitchTest)
#include "mode_switch_test.moc"
