/*
 * Checks the connection from the press of the button to traffic that really passes, against a core
 * in a process of its own. The core can be told to refuse, delay or withhold its answers to single
 * methods, or it is killed. The tests then compare what the program shows with what a request
 * through the port returns, and see that a later press works again. Some steps are awaited, while
 * others are left running on purpose so that the next one meets them halfway.
 */
#include <signal.h>

#include "../foundation/full_disk.h"
#include "event_log.h"
#include "records/network_settings.h"
#include "test_connection.h"
#include "time_limit.h"

class ConnectionTest : public QObject {
  Q_OBJECT
 private slots:
  void aPressLeadsThroughTheNodeAndAnotherOneEndsIt() {
    TestConnection it;
    resultOf(it.connection.toggleConnection());
    QCOMPARE(it.shown(), "connected");
    QCOMPARE(it.load(), QByteArray("hello"));
    // The counters come in later than the connection, so this has to wait.
    QTRY_VERIFY(it.state.totalTrafficProvider.read().down > 0);
    QCOMPARE(it.connection.appliedMatchExit(), "Nodes");

    resultOf(it.connection.toggleConnection());
    QCOMPARE(it.shown(), "off");
    QVERIFY(it.load() != "hello");
    // The end of the connection also clears the totals and the history, so nothing of it shows up
    // in the next one.
    QCOMPARE(it.state.totalTrafficProvider.read(), Traffic());
    QCOMPARE(it.state.trafficsProvider.read().items().size(), 0);
  }

  void aPressDuringTheStartDoesNotBreakItOff() {
    TestConnection it;
    it.core.switchTo(R"({"delays":{"setupConfig":200}})");
    // Is kept and not awaited, so that the request below arrives while the core is still busy with
    // its document for 200 ms. Both must then end well.
    const SharedResult<> start(it.connection.applyStartupConfiguration());
    resultOf(it.connection.requestConnection(true));
    resultOf(start.join());
    QCOMPARE(it.load(), QByteArray("hello"));
  }

  void aRunningConnectionFollowsModeAndPort() {
    TestConnection it;
    resultOf(it.connection.requestConnection(true));
    const int former = it.port();
    it.state.patchClashConfigProvider.update([](PatchClashConfig &settings) { settings.mode = Mode::direct; });
    it.useAnotherPort();
    QTRY_COMPARE(it.load(), QByteArray("hello"));
    // The former port must be closed, not just joined by the new one.
    QVERIFY(it.load(former) != "hello");
    QCOMPARE(it.core.argumentsOf("updateConfig")["mode"], "direct");
    QCOMPARE(it.shown(), "connected");
  }

  void aSettingThatTheCoreRefusesGoesBack_data() {
    QTest::addColumn<std::function<void(PatchClashConfig &)>>("change");
    QTest::addColumn<QByteArray>("switches");
    const auto row = [](const char *name, std::function<void(PatchClashConfig &)> change, const QByteArray &switches) {
      QTest::newRow(name) << change << switches;
    };
    // The first change is refused and the next call is not, so the way back to the former setting
    // can succeed.
    row(
        "LAN", [](PatchClashConfig &settings) { settings.allowLan = true; },
        R"({"errors":{"updateConfig":[{"code":"listener_not_ready","message":"no"},null]}})");
    row(
        "IPv6", [](PatchClashConfig &settings) { settings.ipv6 = true; },
        R"({"answers":{"updateConfig":["no",null]}})");
    // TUN goes by way of a whole document, so the refusal is set for setupConfig and not for
    // updateConfig.
    row(
        "TUN", [](PatchClashConfig &settings) { settings.tun.enable = true; },
        R"({"answers":{"setupConfig":["no",null]}})");
  }
  void aSettingThatTheCoreRefusesGoesBack() {
    QFETCH(std::function<void(PatchClashConfig &)>, change);
    QFETCH(QByteArray, switches);
    TestConnection it;
    resultOf(it.connection.toggleConnection());
    const PatchClashConfig before = it.state.patchClashConfigProvider.read();
    it.core.switchTo(switches);
    it.state.patchClashConfigProvider.update(change);
    QTRY_COMPARE_WITH_TIMEOUT(it.told.size(), 1, 10000);
    // The settings are compared as a whole, so a change to any other field would show too.
    QCOMPARE(it.state.patchClashConfigProvider.read(), before);
    QCOMPARE(it.shown(), "connected");
    QCOMPARE(it.load(), QByteArray("hello"));
    // The user is told once of the refused setting, but that is no failed connection.
    QCOMPARE(it.failures, QStringList());
    QVERIFY(it.state.networkSettingProvider.read().systemProxy);
  }

  // Whatever goes wrong on the way, the button tells the truth, and the next press works.
  void aFailedConnectionIsNone_data() {
    QTest::addColumn<QByteArray>("switches");
    const auto row = [](const char *name, const QByteArray &switches) { QTest::newRow(name) << switches; };
    row("the profile is refused", R"({"errors":{"getConfig":{"code":"config_invalid","message":"no"}}})");
    row("the document is refused", R"({"answers":{"setupConfig":"no"}})");
    // The first two documents are refused, so a second attempt within the same press doesn't help.
    row("nothing is accepted once", R"({"answers":{"setupConfig":["no","no"]}})");
    row("the port is taken", R"({"errors":{"startListener":{"code":"listener_not_ready","message":"no"}}})");
    row("the listener says no", R"({"answers":{"startListener":false}})");
    // The core says yes but opens nothing. Its word alone must not count as a connection.
    row("the port stays closed", R"({"answers":{"startListener":true},"silent":["startListener"]})");
  }
  void aFailedConnectionIsNone() {
    QFETCH(QByteArray, switches);
    TestConnection it;
    it.core.switchTo(switches);
    resultOf(it.connection.toggleConnection());
    QCOMPARE(it.shown(), "off");
    QCOMPARE(it.failures.size(), 1);
    // A system proxy that stayed on would lead the computer's traffic to a port where nobody
    // listens.
    QVERIFY(!it.state.networkSettingProvider.read().systemProxy);

    it.core.switchTo("{}");
    resultOf(it.connection.toggleConnection());
    QCOMPARE(it.shown(), "connected");
    QCOMPARE(it.load(), QByteArray("hello"));
  }

  // There is nothing that could carry the traffic. The user is told elsewhere.
  void whoHasNoNodesIsNotConnected() {
    TestConnection it;
    it.state.currentProfileIdProvider.set({});
    resultOf(it.connection.toggleConnection());
    QCOMPARE(it.shown(), "off");
    QVERIFY(it.load() != "hello");
    // Now the account has a profile, but no node in it, which has to end the same way as no
    // profile.
    it.profileOfAccount = 7;
    it.hasNode = false;
    resultOf(it.connection.toggleConnection());
    QCOMPARE(it.shown(), "off");
    QVERIFY(it.load() != "hello");
    // A press that can't lead anywhere is not recorded as a failure.
    QCOMPARE(it.failures, QStringList());
    it.hasNode = true;
    resultOf(it.connection.toggleConnection());
    QCOMPARE(it.load(), QByteArray("hello"));
  }

  // What only pages show: the former groups stay.
  void listsThatDontComeHoldNothingUp() {
    TestConnection it;
    // Fills the groups first, so that there is something to keep when the core doesn't answer.
    resultOf(it.connection.applyConfiguration({}));
    it.core.switchTo(R"({"silent":["getProxies"],"answers":{"getExternalProviders":[{"odd":1}]}})");
    resultOf(it.connection.requestConnection(true));
    QCOMPARE(it.load(), QByteArray("hello"));
    QCOMPARE(it.nodes(), QStringList({"Tokyo", "Oslo"}));
    it.core.switchTo("{}");
    it.state.groupsProvider.set({});
    // The document is unchanged, yet the lists are fetched again, since the groups are empty.
    resultOf(it.connection.applyConfiguration({}));
    QVERIFY(!it.state.groupsProvider.read().isEmpty());
  }

  // At whichever call the core hangs or dies: what is shown is true, and a press leads on.
  void aCoreThatFailsOnTheWay_data() {
    QTest::addColumn<QByteArray>("method");
    QTest::addColumn<bool>("dies");
    // Five methods, each once with a core that hangs and once with one that dies, give ten rows.
    for (const QByteArray method : {"getConfig", "setupConfig", "getProxies", "getExternalProviders", "startListener"})
      for (const bool dies : {false, true}) QTest::addRow("%s %d", method.constData(), dies) << method << dies;
  }
  void aCoreThatFailsOnTheWay() {
    QFETCH(QByteArray, method);
    QFETCH(bool, dies);
    TestConnection it;
    // To die within a call, the core has to be in it: 900 ms leave time for the kill below. A core
    // that hangs never answers.
    it.core.switchTo(dies ? R"({"delays":{")" + method + R"(":900}})" : R"({"silent":[")" + method + R"("]})");
    detach(it.connection.toggleConnection());
    QTRY_VERIFY(it.core.calls().contains(method));
    if (dies) kill(it.core.host.session()->processId, SIGKILL);
    // What was withheld stays unanswered, but every later call is answered normally, so the
    // program can recover.
    it.core.switchTo("{}");
    QTRY_VERIFY_WITH_TIMEOUT(it.shown() != "connecting", 15000);
    // Either outcome is allowed here, as long as the display and the traffic agree.
    QCOMPARE(it.load() == "hello", it.shown() == "connected");
    if (it.shown() == "off") resultOf(it.connection.toggleConnection());
    QCOMPARE(it.load(), QByteArray("hello"));
    QCOMPARE(it.nodes(), QStringList({"Tokyo", "Oslo"}));
  }

  // A new document that breaks the core doesn't cost the connection, nor the settings that the core has taken over
  // since the former one.
  void theFormerDocumentComesBack_data() {
    QTest::addColumn<QByteArray>("switches");
    QTest::newRow("refused") << QByteArray(R"({"answers":{"setupConfig":["WORDS",null]}})");
    QTest::newRow("fails") << QByteArray(R"({"errors":{"setupConfig":[{"code":"x","message":"WORDS"},null]}})");
  }
  void theFormerDocumentComesBack() {
    QFETCH(QByteArray, switches);
    // The random part makes the words unique, so the log can't contain them from an earlier test.
    const QString words = "proxy 17: unknown cipher " + QUuid::createUuid().toString();
    switches.replace("WORDS", words.toUtf8());
    TestConnection it;
    resultOf(it.connection.requestConnection(true));
    // The port changes after the first document was loaded. The document that comes back must have
    // the new port.
    it.useAnotherPort();
    QTRY_COMPARE(it.load(), QByteArray("hello"));
    const QByteArray before = it.document();
    replaceFile(it.core.paths.profileConfigPath(7), QByteArray(profileText).replace("Oslo", "Rome"));
    it.core.switchTo(switches);
    // The caller learns of the refusal, although the connection goes on with the former document.
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(it.connection.applyConfiguration({})));
    QVERIFY(resultOf(EventLog::shared().readAll()).contains(words));
    QCOMPARE(it.document(), before);
    QCOMPARE(it.nodes(), QStringList({"Tokyo", "Oslo"}));
    QCOMPARE(it.shown(), "connected");
    QCOMPARE(it.load(), QByteArray("hello"));
    QVERIFY(it.state.networkSettingProvider.read().systemProxy);

    // The core accepts again, and the profile that was refused before is now taken over.
    resultOf(it.connection.applyConfiguration({}));
    QCOMPARE(it.nodes(), QStringList({"Tokyo", "Rome"}));
  }

  void aFullDiskLeavesTheFileAndTheConnection() {
    TestConnection it;
    resultOf(it.connection.requestConnection(true));
    const QByteArray before = it.document();
    replaceFile(it.core.paths.profileConfigPath(7), QByteArray(profileText).replace("Oslo", "Rome"));
    {
      // The disk is full while this object lives; the checks below run after it.
      const FullDisk disk;
      QVERIFY_THROWS_EXCEPTION(std::system_error, resultOf(it.connection.applyConfiguration({})));
    }
    // A write that fails must not leave a shortened or an empty file behind.
    QCOMPARE(it.document(), before);
    QCOMPARE(it.shown(), "connected");
    QCOMPARE(it.load(), QByteArray("hello"));
  }

  void whatDidNotChangeIsLeftAlone() {
    TestConnection it;
    resultOf(it.connection.applyConfiguration({}));
    const QDateTime written = QFileInfo(it.core.paths.coreConfigFilePath()).lastModified();
    resultOf(it.connection.applyConfiguration({}));
    // The second apply neither calls the core nor writes the file, whose time stays the same.
    QCOMPARE(it.core.calls().count("setupConfig"), 1);
    QCOMPARE(QFileInfo(it.core.paths.coreConfigFilePath()).lastModified(), written);

    resultOf(it.control.restartCore());  // it has no document now
    // The file still fits, but the new process has loaded nothing. What counts is what the core
    // has, so the document is sent a second time.
    resultOf(it.connection.applyConfiguration({}));
    QCOMPARE(it.core.calls().count("setupConfig"), 2);
  }

  // Who disconnects at once leaves a core behind that was never told where its files are.
  void anApplyFindsACoreThatWorks() {
    TestConnection it;
    resultOf(it.control.stop());
    // Is not awaited, so the disconnect below overtakes the start of the core.
    detach(it.connection.requestConnection(true));
    resultOf(it.connection.requestConnection(false));
    resultOf(it.connection.applyConfiguration({}));
    QCOMPARE(it.nodes(), QStringList({"Tokyo", "Oslo"}));
    QCOMPARE(it.shown(), "off");
  }

  void aHundredPressesEndInWhatTheLastOneWanted() {
    TestConnection it;
    bool wanted = false;
    quint32 seed = 12345;
    for (int press = 0; press < 100; ++press) {
      // A fixed seed gives the same pauses at every run, and the overflow of the 32 bits is
      // wanted. The first value is 87628868, whose two highest bits are 0, so there is no pause.
      // Otherwise the highest six bits give 16 to 63 ms.
      seed = seed * 1664525 + 1013904223;
      wanted = !wanted;
      detach(it.connection.requestConnection(wanted));
      if (seed >> 30) QTest::qWait(seed >> 26);
    }
    // The wish alternates from off, so the hundredth press wants no connection and one more has to
    // ask for it.
    if (!wanted) detach(it.connection.requestConnection(wanted = true));
    QTRY_COMPARE_WITH_TIMEOUT(it.shown(), "connected", 20000);
    QCOMPARE(it.load(), QByteArray("hello"));
    resultOf(it.connection.requestConnection(false));
    QVERIFY(it.load() != "hello");
    // Requests that were overtaken by a later one are not failures.
    QCOMPARE(it.failures, QStringList());
  }

  void aCoreThatEndsEndsTheConnection() {
    TestConnection it;
    resultOf(it.connection.requestConnection(true));
    kill(it.core.host.session()->processId, SIGKILL);
    // Nobody pressed anything: the program notices by itself that the process has ended.
    QTRY_COMPARE(it.shown(), "off");
    resultOf(it.connection.toggleConnection());
    QCOMPARE(it.load(), QByteArray("hello"));
  }

  void aCoreThatHangsIsGivenUp() {
    TestConnection it;
    resultOf(it.connection.requestConnection(true));
    // The traffic is asked for while the connection lasts, so a core that hangs is found out
    // without a press.
    it.core.switchTo(R"({"silent":["getTraffic"]})");
    QTRY_COMPARE(it.shown(), "off");
    QTRY_VERIFY(it.load() != "hello");
    it.core.switchTo("{}");
    resultOf(it.connection.toggleConnection());
    QCOMPARE(it.load(), QByteArray("hello"));
  }

  // A rule is added, and taken back since the core doesn't answer: then nobody waits for it any longer.
  void aCoreThatHangsAtAChangeIsGivenUp() {
    TestConnection it;
    resultOf(it.connection.requestConnection(true));
    it.core.switchTo(R"({"silent":["getConfig","getTraffic"]})");
    // Nothing has changed in the profile, so the apply has to be forced to reach the core.
    const auto apply = [&] { return it.connection.applyConfiguration({.force = true}); };
    // The first timeout leaves the core connected, the second one in a row gives it up.
    for (const CoreStatus left : {CoreStatus::connected, CoreStatus::disconnected}) {
      QVERIFY_THROWS_EXCEPTION(TimedOut, resultOf(apply()));
      QVERIFY(it.state.coreStatusProvider.read() == left);
    }
    QTRY_COMPARE(it.shown(), "off");
  }

  void whoLosesTheCoreToADocumentIsTold() {
    TestConnection it;
    resultOf(it.connection.requestConnection(true));
    replaceFile(it.core.paths.profileConfigPath(7), QByteArray(profileText).replace("Oslo", "Rome"));
    it.core.switchTo(R"({"answers":{"setupConfig":"no"}})");
    const auto apply = [&] { return it.connection.applyConfiguration({}); };
    QVERIFY_THROWS_EXCEPTION(std::exception, resultOf(it.connection.untilUndisturbed({}, apply)));
    // Connecting sent the first document, the apply the new one, and then the former one was
    // refused as well. With no document left the connection has to end, and the reason is recorded
    // once although the apply also throws.
    QTRY_COMPARE(it.shown(), "off");
    QCOMPARE(it.failures, QStringList("no"));
    QCOMPARE(it.core.calls().count("setupConfig"), 3);  // the last one with the former document
  }

  void aCoreThatEndsWithinAnApplyComesBack() {
    TestConnection it;
    resultOf(it.connection.requestConnection(true));
    // The lists hold one delay each, so just the next call of either method is slow.
    it.core.switchTo(R"({"delays":{"setupConfig":[900],"startListener":[200]}})");
    detach(it.connection.applyConfiguration({.force = true}));
    // The first call was the connect, the second is the forced apply, which now waits for 900 ms.
    // The kill hits it there.
    QTRY_COMPARE(it.core.calls().count("setupConfig"), 2);
    kill(it.core.host.session()->processId, SIGKILL);
    QTRY_COMPARE(it.core.calls().count("startListener"), 2);
    // The recovery is within its slow startListener at this moment. The new port must not get lost
    // to the one with which it began.
    it.useAnotherPort();
    QTRY_COMPARE(it.load(), QByteArray("hello"));
    QCOMPARE(it.shown(), "connected");
  }

  void aCoreThatHangsIsEndedByTheNextPress() {
    TestConnection it;
    resultOf(it.connection.requestConnection(true));
    // The core refuses to close its port. The user has disconnected all the same, so no traffic
    // may pass any more.
    it.core.switchTo(R"({"errors":{"stopListener":{"code":"x","message":"no"}}})");
    resultOf(it.connection.requestConnection(false));
    QCOMPARE(it.shown(), "off");
    QVERIFY(it.load() != "hello");
    it.core.switchTo("{}");
    resultOf(it.connection.requestConnection(true));
    QCOMPARE(it.load(), QByteArray("hello"));
  }

  void noConnectionOnAWifiWhereTheUserWantsNone() {
    TestConnection it;
    it.state.excludeSSIDsProvider.set({"Campus"});
    resultOf(it.connection.requestConnection(true));
    it.state.currentSSIDProvider.set("Campus");
    QTRY_VERIFY(it.load() != "hello");
    // The wish to be connected outlasts the excluded network, so no further press is needed.
    it.state.currentSSIDProvider.set("Home");
    QTRY_COMPARE(it.shown(), "connected");
    QCOMPARE(it.load(), QByteArray("hello"));
  }

  // The nodes can be seen and chosen there all the same.
  void theNodesAreKnownAlsoWhereTheUserWantsNoConnection_data() {
    QTest::addColumn<bool>("restarts");
    QTest::newRow("who connects at once") << false;
    QTest::newRow("who starts the core anew") << true;
  }
  void theNodesAreKnownAlsoWhereTheUserWantsNoConnection() {
    QFETCH(bool, restarts);
    TestConnection it;
    it.state.excludeSSIDsProvider.set({"Campus"});
    it.state.currentSSIDProvider.set("Campus");
    it.state.patchClashConfigProvider.update([](PatchClashConfig &settings) { settings.tun.enable = true; });
    it.connection.cancelCoreParamsFollowUp();
    if (!restarts) detach(it.connection.applyStartupConfiguration());
    resultOf(it.connection.requestConnection(true));
    if (restarts) resultOf(it.connection.restartAndRestore());
    QTRY_COMPARE(it.nodes(), QStringList({"Tokyo", "Oslo"}));
    QVERIFY(it.load() != "hello");
    // TUN is switched on, but without a connection there is no need for the right yet.
    QCOMPARE(it.state.authorizedTunEnableProvider.read(), TunAuthorizationState::none);  // no password is needed yet
  }

  void aNetworkThatComesBackRepairsTheConnection_data() {
    QTest::addColumn<QString>("diagnosis");
    QTest::addColumn<bool>("closes");
    QTest::newRow("the node answers") << "W-NET-OK" << false;
    QTest::newRow("it has died") << "W-NODE-05" << true;
  }
  void aNetworkThatComesBackRepairsTheConnection() {
    QFETCH(QString, diagnosis);
    QFETCH(bool, closes);
    TestConnection it;
    it.diagnosis = diagnosis;
    resultOf(it.connection.requestConnection(true));
    // Being available twice, and the loss itself, repair nothing. It takes the step from not
    // available to available.
    for (const bool available : {true, true, false}) resultOf(it.connection.handlePhysicalAvailability(available));
    QVERIFY(!it.core.calls().contains("resetConnections"));
    // Is kept running, so that the diagnosis can change while the repair is under way.
    const SharedResult<> repaired(it.connection.handlePhysicalAvailability(true));
    QTRY_VERIFY(it.core.calls().contains("resetConnections"));
    if (closes) {
      QTRY_COMPARE(it.latencyTests, 1);
      QTRY_VERIFY(it.core.calls().contains("closeConnections"));
      // The repair goes on testing until a node answers. This lets it end, after the second
      // latency test.
      it.diagnosis = "W-NET-OK";
    }
    resultOf(repaired.join());
    QCOMPARE(it.latencyTests, closes ? 2 : 1);
    QCOMPARE(it.core.calls().contains("closeConnections"), closes);
  }

  void whatStillWaitsEndsWithTheProgram() {
    // Is held by a pointer, so that the test can destroy it at a chosen moment.
    auto it = std::make_unique<TestConnection>();
    resultOf(it->connection.requestConnection(true));
    resultOf(it->connection.handlePhysicalAvailability(false));
    // Without any group in the answer, the update below is still waiting when everything is
    // destroyed.
    it->core.switchTo(R"({"answers":{"getProxies":{"proxies":{},"all":[]}}})");
    detach(it->groups.updateGroups());
    // The first call belongs to the connect, the second to this update.
    QTRY_COMPARE(it->core.calls().count("getProxies"), 2);
    QTest::qWait(50);
    detach(it->connection.handlePhysicalAvailability(true));
    it.reset();
    // Lets the event loop run on. Whatever still waited and touched the destroyed objects would do
    // so here.
    QTest::qWait(300);
  }

  // The core that runs was started before it got its rights.
  void tunRestartsTheCoreOnce_data() {
    QTest::addColumn<bool>("whileConnected");
    QTest::newRow("with the connection") << false;
    QTest::newRow("later") << true;
  }
  void tunRestartsTheCoreOnce() {
    QFETCH(bool, whileConnected);
    TestConnection it;
    if (whileConnected) resultOf(it.connection.requestConnection(true));
    it.state.patchClashConfigProvider.update([](PatchClashConfig &settings) { settings.tun.enable = true; });
    if (!whileConnected) resultOf(it.connection.requestConnection(true));

    const auto isTunOn = [&] { return it.document().contains("enable: true\n  device"); };
    QTRY_VERIFY_WITH_TIMEOUT(it.shown() == "connected" && isTunOn(), 10000);
    // One for the first start and one for the restart with the new rights. A third would mean that
    // the core was restarted twice.
    QCOMPARE(it.core.calls().count("initClash"), 2);
    QCOMPARE(it.load(), QByteArray("hello"));
    QCOMPARE(it.failures, QStringList());
  }

  // As when the program was installed anew beneath it.
  void aLostRightForTunIsAskedForAgain() {
    TestConnection it;
    it.state.patchClashConfigProvider.update([](PatchClashConfig &settings) { settings.tun.enable = true; });
    resultOf(it.connection.requestConnection(true));
    resultOf(it.connection.requestConnection(false));
    // Takes the right away, and the restart below makes the core run without it.
    replaceFile(it.core.file("mac.json"), "{}");
    resultOf(it.control.restartCore());
    resultOf(it.connection.requestConnection(true));
    // The first attempt finds the right missing and fails once. The next one asks for it again and
    // connects.
    QCOMPARE(it.failures.size(), 1);
    resultOf(it.connection.requestConnection(true));
    QCOMPARE(it.shown(), "connected");
  }

  // Then the program no longer has the connection that the user saw, and he is told why.
  void aCoreThatCannotCarryTunIsTold_data() {
    QTest::addColumn<QByteArray>("switches");
    QTest::newRow("it doesn't come back") << QByteArray(R"({"answers":{"initClash":false}})");
    QTest::newRow("it refuses every document") << QByteArray(R"({"answers":{"setupConfig":"no"}})");
  }
  void aCoreThatCannotCarryTunIsTold() {
    QFETCH(QByteArray, switches);
    TestConnection it;
    resultOf(it.connection.requestConnection(true));
    it.core.switchTo(switches);
    it.state.patchClashConfigProvider.update([](PatchClashConfig &settings) { settings.tun.enable = true; });
    QTRY_COMPARE_WITH_TIMEOUT(it.shown(), "off", 15000);
    QTRY_COMPARE(it.failures.size(), 1);
    // With no core to carry it, the system proxy has to be taken back as well.
    QVERIFY(!it.state.networkSettingProvider.read().systemProxy);
  }

  void aNewProfileReachesTheCore_data() {
    QTest::addColumn<bool>("whileItRestarts");
    QTest::newRow("while the core is restarted") << true;
    QTest::newRow("while the user presses twice") << false;
  }
  void aNewProfileReachesTheCore() {
    QFETCH(bool, whileItRestarts);
    TestConnection it;
    // Brings the first profile to the core, so that a second getConfig can only be due to the new
    // one.
    resultOf(it.connection.applyConfiguration({}));
    replaceFile(it.core.paths.profileConfigPath(8), QByteArray(profileText).replace("Oslo", "Rome"));
    it.state.profilesProvider.update([](QList<Profile> &profiles) { profiles.append({.id = 8}); });
    if (whileItRestarts) detach(it.control.restartCore());
    it.state.currentProfileIdProvider.set(8);
    if (!whileItRestarts) {
      // The new profile is on its way now. The two presses disturb it there, and the nodes must
      // still arrive.
      QTRY_COMPARE(it.core.calls().count("getConfig"), 2);
      detach(it.connection.requestConnection(true));
      resultOf(it.connection.requestConnection(false));
    }
    QTRY_COMPARE(it.nodes(), QStringList({"Tokyo", "Rome"}));
  }

  void aRestartWhileTheProgramConnectsIsNoFailure() {
    TestConnection it;
    it.core.switchTo(R"({"delays":{"setupConfig":[900]}})");
    detach(it.connection.requestConnection(true));
    // The core has the document and will be busy with it for 900 ms, so the restart cuts off a
    // connect that is halfway.
    QTRY_VERIFY(it.core.calls().contains("setupConfig"));
    resultOf(it.connection.restartAndRestore());
    QCOMPARE(it.shown(), "connected");
    QCOMPARE(it.load(), QByteArray("hello"));
    // The interrupted connect is continued after the restart and is not reported.
    QCOMPARE(it.failures, QStringList());
  }

  void restartsAskedForTogetherAreOne() {
    TestConnection it;
    resultOf(it.connection.requestConnection(true));
    // Both are under way before either is awaited. Both callers get an end, but the core is
    // started just once more.
    const SharedResult<> first(it.connection.restartAndRestore()), second(it.connection.restartAndRestore());
    for (const auto &restart : {first, second}) resultOf(restart.join());
    QCOMPARE(it.core.calls().count("initClash"), 2);
    QCOMPARE(it.shown(), "connected");
    QCOMPARE(it.load(), QByteArray("hello"));
  }
};
// Runs the tests with an event loop but without a window system. The generated file is included
// below since the class with Q_OBJECT is defined here and not in a header.
QTEST_GUILESS_MAIN(ConnectionTest)
#include "connection_test.moc"
