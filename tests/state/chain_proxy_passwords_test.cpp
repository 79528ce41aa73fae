#include "chain_proxy_passwords.h"

#include <QDirIterator>
#include <QTest>

#include "program_start.h"

static const QByteArray oldPreferences = preferencesFile(R"({
  "config": {"appSettingProps": {"chainProxies": [{"name": "n", "server": "s", "port": 1, "password": "geheim"}]}},
  "tarsil.desktop_mixed_port_v1": true})");

class ChainProxyPasswordsTest : public QObject {
  Q_OBJECT
 private slots:
  void leaveTheConfigurationAtOnce() {
    const ProgramHome home;
    home.writePreferences(oldPreferences);

    QCOMPARE(passwordOf(ProgramStart(home).load()), "geheim");

    QDirIterator files(home.file(""), QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
    while (files.hasNext()) QVERIFY(!readFile(files.next())->contains("geheim"));
    QCOMPARE(passwordOf(ProgramStart(home).load()), "geheim");
  }

  void stayInAnOldLayoutUntilTheyAreStored() {
    const ProgramHome home;
    home.writePreferences(preferencesFile(R"({"config": {"proxiesStyle": {}, "appSetting": {
      "chainProxies": [{"name": "n", "server": "s", "port": 1, "password": "geheim"}]}}})"));
    home.blockSecrets();
    QVERIFY_THROWS_EXCEPTION(PreferenceStorageException, ProgramStart(home).load());

    home.unblockSecrets();
    QCOMPARE(passwordOf(ProgramStart(home).load()), "geheim");
  }

  void anUnreadableSecretStaysUntilAPasswordIsEntered() {
    const ProgramHome home;
    home.writePreferences(oldPreferences);
    ProgramStart(home).load();
    const QByteArray key = home.content(".secure-storage/.master-key");
    replaceFile(home.file(".secure-storage/.master-key"), QByteArray(32, 'x').toBase64());

    {
      ProgramStart start(home);
      Config config = start.load();
      QCOMPARE(passwordOf(config), "");
      config.overrideDns = true;
      resultOf(start.store.saveConfig(config));
      config.appSettingProps.chainProxies.clear();
      resultOf(start.store.saveConfig(config));
    }
    home.writePreferences(QByteArray(oldPreferences).replace("geheim", ""));
    replaceFile(home.file(".secure-storage/.master-key"), key);
    QCOMPARE(passwordOf(ProgramStart(home).load()), "geheim");
  }

  void followTheirEntries() {
    const ProgramHome home;
    home.writePreferences(oldPreferences);
    ProgramStart start(home);
    Config config = start.load();
    ChainProxyConfig &proxy = config.appSettingProps.chainProxies.first();
    proxy.name = "renamed";
    resultOf(start.store.saveConfig(config));
    QCOMPARE(passwordOf(ProgramStart(home).load()), "geheim");

    proxy.password.clear();
    resultOf(start.store.saveConfig(config));
    QCOMPARE(passwordOf(ProgramStart(home).load()), "");
  }

  void aRenamedEntryFindsItsPasswordWhateverGoesWrong_data() {
    QTest::addColumn<QString>("fault");
    for (const char *fault : {"settings can't be written", "secret can't be written", "secret can't be read"})
      QTest::newRow(fault) << fault;
  }
  void aRenamedEntryFindsItsPasswordWhateverGoesWrong() {
    QFETCH(QString, fault);
    const ProgramHome home;
    home.writePreferences(oldPreferences);
    ProgramStart(home).load();

    bool full = false;
    ProgramStart start(home, [&](const QString &path, const QByteArray &bytes) {
      if (full) throw std::system_error(ENOSPC, std::generic_category());
      replaceFile(path, bytes);
    });
    if (fault == "secret can't be read") home.blockSecrets();
    Config config = start.load();
    if (fault == "secret can't be written") home.blockSecrets();
    full = fault == "settings can't be written";
    config.appSettingProps.chainProxies.first().name = "renamed";
    const auto saved = QCoro::waitFor(outcomeOf(start.store.saveConfig(config)));
    QCOMPARE(bool(saved.failure), fault != "secret can't be read");

    home.unblockSecrets();
    const Config later = ProgramStart(home).load();
    QCOMPARE(later.appSettingProps.chainProxies.first().name, full ? "n" : "renamed");
    QCOMPARE(passwordOf(later), "geheim");
  }

  void aBrokenSecretStoreCostsNoOtherSetting() {
    const ProgramHome home;
    home.writePreferences(oldPreferences);
    home.blockSecrets();
    QVERIFY_THROWS_EXCEPTION(PreferenceStorageException, ProgramStart(home).load());
    QCOMPARE(home.preferences(), oldPreferences);

    home.writePreferences(preferencesFile(R"({"config":{},"tarsil.desktop_mixed_port_v1":true})"));
    ProgramStart start(home);
    Config config = start.load();
    config.overrideDns = true;
    config.appSettingProps.chainProxies = {{.name = "n", .server = "s", .port = 1, .password = "geheim"}};
    QVERIFY_THROWS_EXCEPTION(PreferenceStorageException, resultOf(start.store.saveConfig(config)));
    QVERIFY(ProgramStart(home).load().overrideDns);
  }

 private:
  static QString passwordOf(const Config &config) { return config.appSettingProps.chainProxies.value(0).password; }
};
QTEST_GUILESS_MAIN(ChainProxyPasswordsTest)
#include "chain_proxy_passwords_test.moc"
