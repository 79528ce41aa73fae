#include "legacy_config.h"

#include <QTest>

#include "program_start.h"

// A configuration in the layout of older versions, with one of everything that was kept in it.
static const Json oldConfig = parseJson(R"({
  "currentProfileId": "p1", "isAccessControl": true,
  "accessControl": {"acceptList": ["a"]}, "vpnProps": {"ipv6": true},
  "dav": {"uri": "u", "user": "n"},
  "appSetting": {"autoRun": true, "recoveryStrategy": "override"},
  "proxiesStyle": {"type": "list"},
  "scripts": [{"id": "s1", "label": "Script", "content": "let a;"
}, {"id": "s2", "content": "without a label"}],
  "rules": [{"id": "r1", "value": "DOMAIN,everywhere.com,DIRECT"}],
  "profiles": [
    {"id": "p1", "label": "Home", "url": "a", "autoUpdateDuration": 0, "overwrite": {
      "type": "script",
      "standardOverwrite": {"addedRules": [{"id": "r2", "value": "DOMAIN,here.com,REJECT"}],
                            "disabledRuleIds": ["r1", "unknown"]},
      "scriptOverwrite": {"scriptId": "s1"}}},
    {"id": "p2", "label": "Without a file", "autoUpdateDuration": 0},
    {"label": "without an id"}]
})");

class LegacyConfigTest : public QObject {
  Q_OBJECT
 private slots:
  void bringsEverythingToItsPresentPlace() {
    const ProgramHome home = homeWithOldConfig();
    const Config config = ProgramStart(home).load();

    QVERIFY(config.vpnProps.accessControlProps.enable);
    QCOMPARE(config.vpnProps.accessControlProps.acceptList, QStringList("a"));
    QCOMPARE(config.davProps->uri, "u");
    QCOMPARE(config.appSettingProps.restoreStrategy, RestoreStrategy::override);
    QCOMPARE(config.proxiesStyleProps.type, ProxiesType::list);
    QCOMPARE(config.patchClashConfig.mixedPort, 8080);

    const QString profile = QString::number(config.currentProfileId.value());
    const QString script = home.run("SELECT id FROM scripts").value(0);
    QCOMPARE(home.content("profiles/" + profile + ".yaml"), "proxies: []");
    QCOMPARE(home.content("scripts/" + script + ".js"), "let a;");
    QCOMPARE(home.run("SELECT id = " + profile + ", label, overwrite_type, script_id = " + script + " FROM profiles"),
             (QStringList{"1|Home|script|1", "0|Without a file|standard|"}));
    checkImportedOnce(home);
  }

  // The program ends after each write in turn, or the disk refuses it, and is started again.
  void anInterruptedConversionMakesNothingTwice() {
    for (int lastWrite = 0; lastWrite < 3; ++lastWrite) {
      const ProgramHome home = homeWithOldConfig();
      int writes = 0;
      const auto writeUntilFull = [&](const QString &path, const QByteArray &bytes) {
        if (writes++ == lastWrite) throw std::system_error(ENOSPC, std::generic_category());
        replaceFile(path, bytes);
      };
      QVERIFY_THROWS_EXCEPTION(PreferenceStorageException, ProgramStart(home, writeUntilFull).load());

      const Config config = ProgramStart(home).load();

      QVERIFY(config.currentProfileId);
      checkImportedOnce(home);
    }
  }

 private:
  static ProgramHome homeWithOldConfig() {
    ProgramHome home;
    home.writePreferences(dumpJson({{"config", oldConfig.dump()}, {"clash_config", R"({"mixed-port":8080})"}}));
    replaceFile(home.file("profiles/p1.yaml"), "proxies: []");
    return home;
  }

  static void checkImportedOnce(const ProgramHome &home) {
    QCOMPARE(home.run("SELECT label FROM profiles ORDER BY label; SELECT label FROM scripts"),
             (QStringList{"Home", "Without a file", "Script"}));
    QCOMPARE(home.run("SELECT content, scene FROM profile_rule_mapping LEFT JOIN rules ON rules.id = rule_id "
                      "ORDER BY content, scene"),
             (QStringList{"everywhere.com|", "everywhere.com|disabled", "here.com|added"}));
    const Json preferences = parseJson(home.preferences());
    QCOMPARE(preferences.value("version", 0), 1);
    QCOMPARE(preferences.size(), 3u);  // and the configuration, and the marker of the port
    QCOMPARE(QDir(home.file("profiles")).entryList(QDir::Files).size(), 2);  // the old file stays
    QCOMPARE(QDir(home.file("scripts")).entryList(QDir::Files).size(), 1);
  }
};
QTEST_GUILESS_MAIN(LegacyConfigTest)
#include "legacy_config_test.moc"
