#include "identity_secrets_migration.h"

#include <QTest>

#include "../state/program_home.h"
#include "../system/simulated_mac.h"

static const QString service = "com.tarsil.accelerator.former";
static const QString record = "subscription_v2.credential." + QString(64, 'a');

// A computer on which a former installation has left its preferences and secrets.
struct Computer {
  explicit Computer(const Json &secrets) {
    home.writePreferences(R"({"xboard.remember_me": true, "xboard.email": "anna@example.com",
                              "xboard.endpoint": "https://a.example.com/login", "xboard.auto_login": true})");
    mac.change([&](Json &state) { state["keychain"] = {{service.toStdString(), secrets}, {"other", {{"x", "y"}}}}; });
  }
  bool start() {
    Preferences preferences(home.paths());
    LocalSecretStore secrets(home.paths());
    return resultOf(
        IdentitySecretsMigration(home.paths(), preferences, secrets, FormerKeyStore(mac.tools(), service)).run());
  }
  std::optional<QString> secret(const QString &name) { return resultOf(LocalSecretStore(home.paths()).read(name)); }
  bool isLoginOn() {
    const Json preferences = parseJson(home.preferences());
    return preferences.value("xboard.session_enabled", true) && preferences["xboard.auto_login"] == true;
  }
  QByteArray marker() { return home.content(".tarsil-identity-secrets-v2.json"); }

  ProgramHome home;
  SimulatedMac mac{Json::array()};
};

class IdentitySecretsMigrationTest : public QObject {
  Q_OBJECT

  const Json all{{"xboard.token", "a \"token\""}, {"xboard.auth_data", "Ünïcode"},
                 {"xboard.password", "0x41"},     {"unrelated", "stays"},
                 {record.toStdString(), "{}"},    {record.toUpper().toStdString(), "stays"}};

 private slots:
  void movesTheSecretsOnce() {
    Computer computer(all);
    for (int start = 1; start <= 2; ++start) {
      QVERIFY(computer.start());
      QVERIFY(computer.isLoginOn());
      QCOMPARE(computer.mac.callsOf("security"), 5);  // the list and four secrets
    }
    QCOMPARE(computer.marker(), R"({"version":2,"state":"complete","requiresLogin":false})");
    QCOMPARE(computer.secret("xboard.token"), "a \"token\"");
    QCOMPARE(computer.secret("xboard.auth_data"), "Ünïcode");
    QCOMPARE(computer.secret("xboard.password"), "0x41");
    QCOMPARE(computer.secret(record), "{}");
    QCOMPARE(computer.secret("unrelated"), std::nullopt);
    QCOMPARE(computer.secret(record.toUpper()), std::nullopt);
  }

  void goesOnWhereItWasInterrupted() {
    Computer computer(all);
    replaceFile(computer.home.file(".tarsil-identity-secrets-v2.json"),
                R"({"version":2,"state":"pending","requiresLogin":false})");
    resultOf(LocalSecretStore(computer.home.paths()).write("xboard.token", "newer"));
    QVERIFY(computer.start());
    QCOMPARE(computer.secret("xboard.token"), "newer");
    QCOMPARE(computer.secret("xboard.auth_data"), "Ünïcode");
  }

  void switchesALoginOffThatLacksSecrets_data() {
    QTest::addColumn<Json>("secrets");
    QTest::addColumn<QByteArray>("marker");
    Json incomplete = all;
    incomplete.erase("xboard.auth_data");
    QTest::newRow("incomplete") << incomplete << QByteArray();
    QTest::newRow("marker of another version") << all << QByteArray(R"({"version":1,"state":"complete"})");
    QTest::newRow("broken marker") << all << QByteArray("{");
  }
  void switchesALoginOffThatLacksSecrets() {
    QFETCH(const Json, secrets);
    QFETCH(const QByteArray, marker);
    Computer computer(secrets);
    if (!marker.isEmpty()) replaceFile(computer.home.file(".tarsil-identity-secrets-v2.json"), marker);
    QVERIFY(!computer.start());
    QVERIFY(!computer.isLoginOn());
    QCOMPARE(computer.marker(), R"({"version":2,"state":"complete","requiresLogin":true})");
    QVERIFY(computer.start());  // nothing is needed any more
  }

  void staysOutOfTheWayOfAFreshInstallation() {
    Computer computer(Json::object());
    computer.home.writePreferences("{}");
    QVERIFY(computer.start());
    QCOMPARE(computer.home.preferences(), "{}");
  }
};
QTEST_GUILESS_MAIN(IdentitySecretsMigrationTest)
#include "identity_secrets_migration_test.moc"
