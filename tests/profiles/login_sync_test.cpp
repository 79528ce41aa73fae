#include "../foundation/full_disk.h"
#include "test_account.h"

class LoginSyncTest : public QObject {
  Q_OBJECT
 private slots:
  void anAccountBringsItsNodes_data() {
    QTest::addColumn<QString>("email");
    QTest::newRow("gateway") << "secure@tarsil.test";
    QTest::newRow("plain address") << "classic@tarsil.test";
  }
  void anAccountBringsItsNodes() {
    QFETCH(QString, email);
    TestAccount it;
    it.signIn(email);
    const SharedResult<std::optional<Profile>> first(it.actions.syncSubscriptionProfile());
    const SharedResult<std::optional<Profile>> joined(it.actions.syncSubscriptionProfile());
    const Profile profile = resultOf(first.join()).value();
    QCOMPARE(resultOf(joined.join()), profile);
    QCOMPARE(profile.label, "Basic");
    QCOMPARE(it.state.currentProfileIdProvider.read(), profile.id);
    QVERIFY(it.document().contains("东京 01"));
    QCOMPARE(it.load(), QByteArray("hello"));
    QVERIFY(it.actions.accountSources().contains(profile.url));

    QCOMPARE(resultOf(it.actions.syncSubscriptionProfile()), profile);  // fresh enough
    QCOMPARE(it.downloads(), 1);
    it.now += 31s;
    QCOMPARE(resultOf(it.actions.syncSubscriptionProfile())->id, profile.id);
    QCOMPARE(resultOf(it.actions.syncSubscriptionProfile({.force = true}))->id, profile.id);
    QCOMPARE(it.downloads(), 3);

    // As a sign-out does.
    it.app.clearSession();
    for (const QString &url : it.actions.accountSources()) resultOf(it.actions.removeProfilesWithUrl(url));
    QCOMPARE(it.state.profilesProvider.read().size(), 1);
    QCOMPARE(it.shown(), "off");
  }

  void theNextAccountGetsItsOwnNodesAtOnce() {
    TestAccount it;
    it.change({{"accounts", {{"classic@tarsil.test", {{"secure", true}}}}}});
    it.signIn("secure@tarsil.test");
    const Profile former = resultOf(it.actions.syncSubscriptionProfile()).value();
    it.signIn("classic@tarsil.test");
    const Profile own = resultOf(it.actions.syncSubscriptionProfile()).value();
    QVERIFY(own.url != former.url);
    QCOMPARE(it.downloads(), 2);
  }

  void alsoIfTheCoreIsRestartedMeanwhile() {
    TestAccount it;
    it.signIn("classic@tarsil.test");
    resultOf(it.control.stop());
    const SharedResult<std::optional<Profile>> synced(it.actions.syncSubscriptionProfile());
    QTRY_COMPARE(it.state.coreStatusProvider.read(), CoreStatus::connecting);
    detach(it.control.restartCore());
    QVERIFY(resultOf(synced.join()).has_value());
  }

  void withoutAPlanNothingChanges_data() {
    QTest::addColumn<QString>("email");
    QTest::addColumn<QString>("text");
    QTest::newRow("expired") << "expired@tarsil.test"
                             << "subscriptionPlanExpired";
    QTest::newRow("none bought") << "noplan@tarsil.test"
                                 << "subscriptionNotPurchased";
  }
  void withoutAPlanNothingChanges() {
    QFETCH(QString, email);
    TestAccount it;
    it.signIn(email);
    const Json before = it.everything();
    QVERIFY(!resultOf(it.actions.syncSubscriptionProfile({.force = true})));
    QTEST(it.told.value(0), "text");
    QCOMPARE(dumpJson(it.everything()), dumpJson(before));

    // Else he would pay once more.
    it.state.awaitingPlanProvider.set(it.state.ruleAccountKeyProvider.read().value());
    QVERIFY(!resultOf(it.actions.syncSubscriptionProfile({.force = true})));
    QCOMPARE(it.told.last(), "paymentSuccessfulHint");
  }

  void whoHasNoPlanDoesNotUseTheFormerAccountsNodes() {
    TestAccount it;
    it.signIn("classic@tarsil.test");
    QVERIFY(resultOf(it.actions.syncSubscriptionProfile()));
    QCOMPARE(it.shown(), "connected");
    it.signIn("expired@tarsil.test");
    QVERIFY(!resultOf(it.actions.syncSubscriptionProfile()));
    QVERIFY(!it.state.currentProfileIdProvider.read());
    QCOMPARE(it.shown(), "off");
  }

  void waitsUntilTheStartIsComplete() {
    TestAccount it;
    it.signIn("classic@tarsil.test");
    it.readiness = ApplicationReadiness::timedOut;
    QVERIFY(!resultOf(it.actions.syncSubscriptionProfile()));
    QVERIFY(it.actions.isSyncDeferred());
    it.readiness = ApplicationReadiness::ready;
    QVERIFY(resultOf(it.actions.syncSubscriptionProfile()));
    QVERIFY(!it.actions.isSyncDeferred());
  }

  void offlineOnlyTheWayOutOfItSyncs() {
    TestAccount it;
    it.signIn("classic@tarsil.test");
    it.app.setOfflineMode(true);
    QVERIFY(!resultOf(it.actions.syncSubscriptionProfile()));
    QVERIFY(resultOf(it.actions.syncSubscriptionProfile({.direct = true})));
  }

  void tellsWhatWentWrong_data() {
    QTest::addColumn<Json>("switches");
    QTest::addColumn<QString>("text");
    const auto row = [](const char *name, const Json &gateway, const char *text) {
      QTest::newRow(name) << Json{{"answers", {{"op:issue_ticket", gateway}}}} << QString(text);
    };
    row("not admitted any more", {{"error", "not_in_gray_allowlist"}}, "subscriptionProfileUnavailable");
    row("a wrong clock", {{"error", "request_expired"}}, "本机时间与服务器时间偏差过大，请校准系统时间后重试");
    row("no answer", {{"drop", "before"}}, "subscriptionImportFailed");
    QTest::newRow("nothing can be written")
        << Json::object() << "保存本地配置失败：文件读写失败（PREF-IO，系统错误码 27）。";
  }
  void tellsWhatWentWrong() {
    QFETCH(Json, switches);
    TestAccount it;
    it.signIn("secure@tarsil.test");
    const Json before = it.everything();
    it.change(switches);
    try {
      const FullDisk disk(switches.empty() ? 100 : 0);
      resultOf(it.actions.syncSubscriptionProfile());
      QFAIL("it succeeded");
    } catch (const XboardAuthException &failure) {
      QCOMPARE(failure.kind, XboardAuthFailure::subscriptionUnavailable);
      QTEST(failure.userMessage, "text");
    }
    QCOMPARE(dumpJson(it.everything()), dumpJson(before));
  }

  void aSignOutInTheMiddleEndsIt_data() {
    QTest::addColumn<QString>("email");
    QTest::addColumn<QString>("method");
    for (const char *method : {"validateConfig", "setupConfig"})
      for (const char *email : {"secure@tarsil.test", "classic@tarsil.test"})
        QTest::addRow("%s, %s", method, email) << email << method;
  }
  void aSignOutInTheMiddleEndsIt() {
    QFETCH(QString, email);
    QFETCH(QString, method);
    TestAccount it;
    it.signIn(email);
    const Json before = it.everything();
    const qsizetype calls = it.core.calls().size();
    it.core.switchTo(dumpJson({{"delays", {{method.toStdString(), 200}}}}));
    const SharedResult<std::optional<Profile>> sync(it.actions.syncSubscriptionProfile());
    QTRY_VERIFY_WITH_TIMEOUT(it.core.calls().mid(calls).contains(method), 15000);
    it.app.clearSession();
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(sync.join()));
    resultOf(it.actions.removeProfilesWithUrl("https://gone.test"));  // once the work has ended
    QCOMPARE(dumpJson(it.everything()), dumpJson(before));
  }
};
QTEST_GUILESS_MAIN(LoginSyncTest)
#include "login_sync_test.moc"
