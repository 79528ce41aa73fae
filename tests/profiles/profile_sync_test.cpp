#include <sys/stat.h>

#include "../foundation/full_disk.h"
#include "rules_dao.h"
#include "sql.h"
#include "test_profiles.h"

class ProfileSyncTest : public QObject {
  Q_OBJECT
 private slots:
  void initTestCase() {
    umask(0);  // nothing else shall keep others out
  }

  void aSubscriptionBecomesTheCurrentProfile() {
    TestProfiles it;
    it.server.setAnswer(answerWith(200, romeProfile,
                                   "Subscription-Userinfo: upload=1; download=2; total=3; expire=4\r\n"
                                   "Content-Disposition: attachment; filename*=UTF-8''My%20Sub\r\n"));
    const Profile profile = resultOf(it.actions.syncUrlProfile(it.server.url("/new").toString()));
    QCOMPARE(profile.label, "My Sub");
    QCOMPARE(profile.subscriptionInfo, SubscriptionInfo({1, 2, 3, 4}));
    QCOMPARE(it.state.currentProfileIdProvider.read(), profile.id);
    QCOMPARE(it.nodes(), QStringList({"Tokyo", "Rome"}));
    QCOMPARE(it.load(), QByteArray("hello"));
    QCOMPARE(it.state.profilesProvider.read().size(), 2);
  }

  // Whatever goes wrong on the way, all is as it was, and the next try succeeds.
  void aFailedSyncChangesNothing_data() {
    QTest::addColumn<QString>("fault");
    QTest::addColumn<QByteArray>("core");
    QTest::addColumn<int>("way");
    const QList<std::pair<const char *, QByteArray>> faults{
        {"half", {}},
        {"html", {}},
        {"nothing", {}},
        {"nodeless", {}},
        {"refused", R"({"answers":{"validateConfig":"no"}})"},
        {"core can't work with it", R"({"answers":{"setupConfig":["no",null]}})"},
        {"not stored", {}},
        {"full disk", {}},
        {"sign-out at validateConfig", R"({"delays":{"validateConfig":200}})"},
        {"sign-out at setupConfig", R"({"delays":{"setupConfig":200}})"},
        {"sign-out at getProxies", R"({"delays":{"getProxies":200}})"},
        {"sign-out once it's listed", {}},
    };
    for (const auto &[fault, core] : faults)
      for (const int way : {renewed, added, secure}) {
        const bool isOfServer = core.isEmpty() && !QString(fault).contains(' ');
        if (way == secure && isOfServer) continue;
        QTest::addRow("%s, %s", fault,
                      way == renewed ? "renewed"
                      : way == added ? "new"
                                     : "secure")
            << fault << core << way;
      }
  }
  void aFailedSyncChangesNothing() {
    QFETCH(QString, fault);
    QFETCH(QByteArray, core);
    QFETCH(int, way);
    TestProfiles it;
    const auto usual = answerWith(200, romeProfile);
    if (fault == "half")
      it.server.setAnswer([](QTcpSocket &client, const QByteArray &) {
        client.write(httpAnswer(200, romeProfile).chopped(30));
        client.disconnectFromHost();
      });
    if (fault == "html") it.server.setAnswer(answerWith(200, "<html><body>Log in: here</body></html>"));
    if (fault == "nothing") it.server.setAnswer(answerWith(200, ""));
    if (fault == "nodeless") it.server.setAnswer(answerWith(200, "proxies: []\nrules: [\"MATCH,DIRECT\"]"));
    if (fault == "not stored") forbidWrites(it.database, true);
    const Json before = it.everything();
    it.core.switchTo(core.isEmpty() ? "{}" : core);

    bool wanted = true;
    const QList<Profile> listed = it.state.profilesProvider.read();
    const auto stillWanted = [&] {
      if (fault.endsWith("listed") && it.state.profilesProvider.read() != listed) wanted = false;
      return wanted;
    };
    const qsizetype calls = it.core.calls().size();
    const auto sync = [&] {
      const ProfileSyncOptions options{.stillWanted = stillWanted, .accountKey = "somebody"};
      if (way == secure)
        return it.actions.syncSecureSourceProfile({.content = romeProfile, .sourceId = "tarsil-v2://Key/1"}, options);
      return it.actions.syncUrlProfile(it.server.url(way == renewed ? "/mine" : "/new").toString(), options);
    };
    {
      const FullDisk disk(fault == "full disk" ? 100 : 0);
      const SharedResult<Profile> running(sync());
      if (fault.endsWith("listed")) {
        QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(running.join()));
      } else if (fault.startsWith("sign-out")) {
        const QString method = fault.section(' ', -1);
        QTRY_VERIFY(it.core.calls().mid(calls).contains(method));
        wanted = false;
        QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(running.join()));
      } else {
        QVERIFY_THROWS_EXCEPTION(std::exception, resultOf(running.join()));
      }
    }
    it.core.switchTo("{}");
    QCOMPARE(dumpJson(it.everything()), dumpJson(before));
    QCOMPARE(it.load(), QByteArray("hello"));

    fault.clear();
    wanted = true;
    forbidWrites(it.database, false);
    it.server.setAnswer(usual);
    const Profile profile = resultOf(sync());
    QCOMPARE(it.state.currentProfileIdProvider.read(), profile.id);
    QCOMPARE(it.nodes(), QStringList({"Tokyo", "Rome"}));
    QCOMPARE(it.everything()["files"].size(), way == renewed ? 1 : 2);
  }

  // Neither the new document nor the former one.
  void whoLosesTheConnectionByASyncIsTold() {
    TestProfiles it;
    it.core.switchTo(R"({"answers":{"setupConfig":"no"}})");
    const QString url = it.listed(7).url;
    QVERIFY_THROWS_EXCEPTION(std::exception, resultOf(it.actions.syncUrlProfile(url)));
    QCOMPARE(it.shown(), "off");
    QCOMPARE(it.failures, QStringList("no"));
    it.core.switchTo("{}");
    resultOf(it.connection.toggleConnection());
    QCOMPARE(it.load(), QByteArray("hello"));
  }

  void aMissingFileIsFetchedForTheConnection() {
    TestProfiles it;
    QFile::remove(it.core.paths.profileConfigPath(7));
    QVERIFY(resultOf(it.actions.downloadSubscription(it.listed(7))).lastUpdateDate);
    QCOMPARE(readFile(it.core.paths.profileConfigPath(7)), romeProfile);
  }

  void whatOthersDidMeanwhileStays_data() {
    QTest::addColumn<bool>("succeeds");
    QTest::newRow("the sync succeeds") << true;
    QTest::newRow("it fails") << false;
  }
  void whatOthersDidMeanwhileStays() {
    QFETCH(bool, succeeds);
    TestProfiles it;
    it.core.switchTo(succeeds ? R"({"delays":{"setupConfig":500}})"
                              : R"({"delays":{"setupConfig":500},"answers":{"setupConfig":["no",null]}})");
    const SharedResult<Profile> sync(it.actions.syncUrlProfile(it.server.url("/mine").toString()));
    QTRY_VERIFY(it.core.calls().count("setupConfig") > 1);
    Profile chosen = it.listed(7);
    chosen.selectedMap.insert("Nodes", "Tokyo");
    chosen.label = "Renamed";
    resultOf(it.profiles.putProfile(chosen));
    const Profile imported = resultOf(it.actions.importProfileFromUrl(it.server.url("/other").toString()));

    QCOMPARE(!resultOf(outcomeOf(sync.join())).failure, succeeds);
    QCOMPARE(it.listed(7).selectedMap.value("Nodes"), "Tokyo");
    QCOMPARE(it.listed(7).label, "Renamed");
    QCOMPARE(it.listed(7).lastUpdateDate.has_value(), succeeds);
    QCOMPARE(it.listed(imported.id), imported);
    QCOMPARE(it.everything()["files"].size(), 2);
    QCOMPARE(it.state.currentProfileIdProvider.read(), 7);
    QCOMPARE(it.nodes(), QStringList({"Tokyo", succeeds ? "Rome" : "Oslo"}));
  }

  void aPressOnThePowerButtonDoesNotLoseTheProfile() {
    TestProfiles it;
    resultOf(it.connection.requestConnection(false));
    it.core.switchTo(R"({"delays":{"setupConfig":300}})");
    const SharedResult<Profile> sync(it.actions.syncUrlProfile(it.server.url("/new").toString()));
    QTRY_VERIFY(it.core.calls().count("setupConfig") > 1);
    detach(it.connection.toggleConnection());
    const Profile profile = resultOf(sync.join());
    QTRY_COMPARE(it.shown(), "connected");
    QCOMPARE(it.state.currentProfileIdProvider.read(), profile.id);
    QTRY_COMPARE(it.nodes(), QStringList({"Tokyo", "Rome"}));
  }

  void theCoreGetsTheNodeThatIsChosenByThen() {
    TestProfiles it;
    it.core.switchTo(R"({"delays":{"setupConfig":500}})");
    detach(it.connection.applyConfiguration({.force = true}));
    const SharedResult<Profile> sync(it.actions.syncUrlProfile(it.server.url("/mine").toString()));
    QTRY_COMPARE(readFile(it.core.paths.profileConfigPath(7)), romeProfile);
    it.nodes();  // by now it waits for its turn
    Profile chosen = it.listed(7);
    chosen.selectedMap.insert("Nodes", "Rome");
    resultOf(it.profiles.putProfile(chosen));
    resultOf(sync.join());
    it.nodes();
    QCOMPARE(findGroupByName(it.state.groupsProvider.read(), "Nodes")->now, "Rome");
  }

  void aServerThatSendsAByteNowAndThenHoldsNothingUp() {
    TestProfiles it;
    it.server.setAnswer(&answerForEver);
    bool wanted = true;
    const SharedResult<Profile> sync(
        it.actions.syncUrlProfile(it.server.url("/slow").toString(), {.stillWanted = [&] { return wanted; }}));
    QTRY_COMPARE(it.server.requests.size(), 1);
    wanted = false;
    QElapsedTimer time;
    time.start();
    resultOf(it.actions.removeProfilesWithUrl("https://gone.test"));  // waits for its turn
    QVERIFY(time.elapsed() < 3000);
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(sync.join()));
  }

  void nobodyElseCanReadTheNodes() {
    TestProfiles it;
    it.core.switchTo(R"({"delays":{"validateConfig":200}})");
    const SharedResult<Profile> sync(it.actions.syncUrlProfile(it.server.url("/mine").toString()));
    QTRY_VERIFY(it.core.calls().contains("validateConfig"));
    const QString checked = jsonToText(it.core.argumentsOf("validateConfig"));
    const auto others = QFile::ReadGroup | QFile::ReadOther | QFile::ExeGroup | QFile::ExeOther;
    QVERIFY(QFile::exists(checked));
    QVERIFY(!(QFile::permissions(checked) & others));
    QVERIFY(!(QFile::permissions(QFileInfo(checked).path()) & others));
    resultOf(sync.join());
    QVERIFY(!QFile::exists(checked));
    QVERIFY(!(QFile::permissions(it.core.paths.profileConfigPath(7)) & others));
  }

  // It is found under its former host, unless it is somebody else's.
  void aSubscriptionThatMovedKeepsItsProfile_data() {
    QTest::addColumn<QString>("former");
    QTest::addColumn<QString>("next");
    QTest::addColumn<QString>("owner");
    QTest::addColumn<bool>("keeps");
    QTest::newRow("other host") << "http://a.test/sub"
                                << "/sub"
                                << "me" << true;
    QTest::newRow("other subscription") << "http://a.test/old"
                                        << "/sub"
                                        << "me" << false;
    QTest::newRow("another account's") << "http://a.test/sub"
                                       << "/sub"
                                       << "you" << false;
    QTest::newRow("now by the gateway") << "http://a.test/old"
                                        << "tarsil-v2://Key/1"
                                        << "me" << true;
  }
  void aSubscriptionThatMovedKeepsItsProfile() {
    QFETCH(QString, former);
    QFETCH(QString, next);
    QFETCH(QString, owner);
    QFETCH(bool, keeps);
    TestProfiles it;
    resultOf(it.profiles.putProfile({.id = 8, .label = "Sub", .url = former}));
    resultOf(RulesDao(it.database).bindRulesToAccount(8, owner));
    const ProfileSyncOptions options{.accountKey = "me", .previousUrl = former, .label = "New"};
    const Profile profile =
        resultOf(next.startsWith('/') ? it.actions.syncUrlProfile(it.server.url(next).toString(), options)
                                      : it.actions.syncSecureSourceProfile({romeProfile, next}, options));
    QCOMPARE(profile.id == 8, keeps);
    QCOMPARE(profile.label, keeps ? "Sub" : "New");
    QCOMPARE(profile.url, next.startsWith('/') ? it.server.url(next).toString() : next);
    QCOMPARE(it.state.profilesProvider.read().size(), 2);  // what was left under the former address is gone
    QCOMPARE(it.everything()["stored"], 2);
  }

  void anImportIsUsedIfTheCurrentProfileIsGone() {
    TestProfiles it;
    it.state.currentProfileIdProvider.set(99);
    const Profile imported = resultOf(it.actions.importProfileFromUrl(it.server.url("/new").toString()));
    QCOMPARE(it.state.currentProfileIdProvider.read(), imported.id);
  }

  void tellsIfAnImportCantBeWritten() {
    TestProfiles it;
    const FullDisk disk;
    QVERIFY_THROWS_EXCEPTION(PreferenceStorageException,
                             resultOf(it.actions.importProfileFromUrl(it.server.url("/new").toString())));
  }

  void anotherAccountsProfilesGo() {
    TestProfiles it;
    const auto guard = [&](const char *account) { resultOf(it.actions.removeProfilesOfOthers(QString(account))); };
    const QString url = it.listed(7).url;
    resultOf(it.profiles.putProfile({.id = 8, .label = "Imported", .url = "http://own.test"}));
    guard("me");
    QCOMPARE(it.state.profilesProvider.read().size(), 2);  // neither has an owner
    resultOf(RulesDao(it.database).bindRulesToAccount(7, "you"));
    resultOf(RulesDao(it.database).putRule({.id = 1, .content = "x"}, 7));
    resultOf(ManagedProfileUrl(it.preferences).write(url, {}));
    guard("you");
    QCOMPARE(it.shown(), "connected");
    guard("me");
    QCOMPARE(it.shown(), "off");
    QVERIFY(!it.state.currentProfileIdProvider.read());
    QCOMPARE(it.state.profilesProvider.read().size(), 1);
    QCOMPARE(ManagedProfileUrl(it.preferences).read(), "");
    QVERIFY(!QFile::exists(it.core.paths.profileConfigPath(7)));
    QTRY_VERIFY(!it.document().contains("Tokyo"));

    resultOf(RulesDao(it.database).bindRulesToAccount(8, "you"));
    QCOMPARE(resultOf(RulesDao(it.database).addedRules(8).read()).size(), 1);
  }

  void aRemovedProfileLeavesNothingBehind() {
    TestProfiles it;
    resultOf(it.actions.removeProfilesWithUrl(it.listed(7).url));
    QCOMPARE(it.shown(), "off");
    const Json left = it.everything();
    QCOMPARE(left["files"], Json());
    QCOMPARE(left["stored"], 0);
    QCOMPARE(it.core.argumentsOf("clearEffect"), 7);
  }

  void norDoesASyncThatWasKilled() {
    const auto filesAt = [](const TestProfiles &it) { return QDir(it.core.paths.profilesDirectoryPath()); };
    for (const char *path : {"/mine", "/new"}) {
      TestProfiles killed, next;
      killed.core.switchTo(R"({"delays":{"setupConfig":500}})");
      const qsizetype calls = killed.core.calls().size();
      const SharedResult<Profile> sync(killed.actions.syncUrlProfile(killed.server.url(path).toString()));
      QTRY_VERIFY(killed.core.calls().mid(calls).contains("setupConfig"));
      for (const QFileInfo &left : filesAt(killed).entryInfoList(QDir::Files))
        replaceFile(filesAt(next).filePath(left.fileName()), *readFile(left.filePath()));
      QCOMPARE(filesAt(next).entryList(QDir::Files).size(), 2);
      next.actions.removeStrayFiles();
      QCOMPARE(filesAt(next).entryList(QDir::Files), QStringList("7.yaml"));
      resultOf(sync.join());
    }
  }

 private:
  enum Way { renewed, added, secure };

  static void forbidWrites(AppDatabase &database, bool forbidden) {
    resultOf(database.write({}, [=](const QSqlDatabase &sql) {
      execute(sql, "DROP TRIGGER IF EXISTS forbidden");
      if (forbidden)
        execute(sql, "CREATE TRIGGER forbidden BEFORE INSERT ON profiles BEGIN SELECT RAISE(ABORT, 'no'); END");
    }));
  }
};
QTEST_GUILESS_MAIN(ProfileSyncTest)
#include "profile_sync_test.moc"
