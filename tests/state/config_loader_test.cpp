#include "config_loader.h"

#include <QTest>

#include "program_start.h"
#include "settings_defaults.h"

class ConfigLoaderTest : public QObject {
  Q_OBJECT
 private slots:
  // What is stored, how the loaded configuration differs from the default one, and what is stored afterwards: CONFIG
  // stands there for the loaded configuration, and nothing for "not touched".
  void readsWhatIsStored_data() {
    QTest::addColumn<QByteArray>("before");
    QTest::addColumn<QByteArray>("changes");
    QTest::addColumn<QByteArray>("after");
    const auto row = [](const char *name, const char *before, const char *changes, const char *after) {
      QTest::newRow(name) << QByteArray(before) << QByteArray(changes) << QByteArray(after);
    };
    const char *moved = R"({"config":CONFIG,"tarsil.desktop_mixed_port_v1":true})";
    const char *merged = R"({"config":CONFIG,"version":1,"tarsil.desktop_mixed_port_v1":true})";

    row("nothing", "", "{}", moved);
    row("no preferences", "{}", "{}", moved);
    row("an empty configuration", R"({"config":{}})", "{}", moved);
    row("a port of the user's own", R"({"config":{"patchClashConfig":{"mixed-port":8080}}})",
        R"({"patchClashConfig":{"mixed-port":8080}})", moved);
    row("the former port", R"({"config":{"patchClashConfig":{"mixed-port":7890}}})", "{}", moved);
    row("the former port, chosen later",
        R"({"config":{"patchClashConfig":{"mixed-port":7890}},"tarsil.desktop_mixed_port_v1":true})",
        R"({"patchClashConfig":{"mixed-port":7890}})", "");
    row("no port after the move", R"({"config":{"overrideDns":true},"tarsil.desktop_mixed_port_v1":true})",
        R"({"overrideDns":true})", "");
    row("a marker of the wrong type", R"({"tarsil.desktop_mixed_port_v1":"true"})", "{}",
        R"({"tarsil.desktop_mixed_port_v1":true,"config":CONFIG})");
    row("a former test address", R"({"config":{"appSettingProps":{"testUrl":"http://test/generate_204"}}})", "{}",
        moved);

    row("core settings of their own", R"({"clash_config":{"mixed-port":9000}})",
        R"({"patchClashConfig":{"mixed-port":9000}})", merged);
    row("core settings in both places",
        R"({"config":{"patchClashConfig":{"mixed-port":8080}},"clash_config":{"mixed-port":9000}})",
        R"({"patchClashConfig":{"mixed-port":8080}})", merged);
    row("core settings left over", R"({"version":1,"clash_config":{"ipv6":true},"tarsil.desktop_mixed_port_v1":true})",
        "{}", "");
  }
  void readsWhatIsStored() {
    QFETCH(QByteArray, before);
    QFETCH(QByteArray, changes);
    QFETCH(QByteArray, after);
    const ProgramHome home;
    if (!before.isEmpty()) home.writePreferences(preferencesFile(before));

    const Config config = ProgramStart(home).load();

    Json expected = defaultConfig(deployment);
    expected.merge_patch(parseJson(changes));
    QCOMPARE(dumpJson(config), dumpJson(expected));
    QCOMPARE(home.preferences(),
             preferencesFile(after.isEmpty() ? before : after.replace("CONFIG", dumpJson(expected))));
    QCOMPARE(ProgramStart(home).load(), config);
  }

  void leavesTheFormerPortOnlyOnceItsProxyEntriesAreGone() {
    const ProgramHome home;
    const QByteArray stored = preferencesFile(R"({"config":{}})");
    home.writePreferences(stored);

    QCOMPARE(ProgramStart(home).load({.done = false, .stage = "readback"}).patchClashConfig.mixedPort, 7890);
    QCOMPARE(home.preferences(), stored);
    QCOMPARE(ProgramStart(home).load().patchClashConfig.mixedPort, 17980);
  }

  void whatItCantReadStopsItAndStays_data() {
    QTest::addColumn<QByteArray>("stored");
    QTest::addColumn<QString>("text");
    const auto row = [](const char *name, const QByteArray &stored, const QString &text) {
      QTest::newRow(name) << stored << text;
    };
    const QString reason = "失败：配置文件不完整或格式无效（PREF-FORMAT）。";
    row("a torn file", R"({"config":"{}")", "初始化本地配置" + reason);
    row("an empty file", "", "初始化本地配置" + reason);
    row("a list for the configuration", R"({"config":"[]"})", "解析本地配置" + reason);
    row("a broken section", preferencesFile(R"({"config":{"networkProps":{"systemProxy":"yes"}}})"),
        "解析本地配置" + reason);
    row("a broken old layout", preferencesFile(R"({"config":{"proxiesStyle":{},"rules":[{}]}})"),
        "解析本地配置" + reason);
    row("a version that is no number", R"({"version":"1"})", "读取本地配置" + reason);
    row("data of a newer program", R"({"version":2})", "Local data version 2 is newer than 1.");
  }
  void whatItCantReadStopsItAndStays() {
    QFETCH(QByteArray, stored);
    QFETCH(QString, text);
    const ProgramHome home;
    home.writePreferences(stored);
    ProgramStart start(home);

    QString failure;
    try {
      start.load();
    } catch (const std::runtime_error &error) {
      failure = error.what();
    }

    QCOMPARE(failure, text);
    QCOMPARE(home.preferences(), stored);
  }

  void aWebDavPasswordIsScrambledAtOnce() {
    const ProgramHome home;
    home.writePreferences(preferencesFile(
        R"({"config":{"davProps":{"uri":"u","user":"n","password":"p.ä"}},"tarsil.desktop_mixed_port_v1":true})"));

    QCOMPARE(ProgramStart(home).load().davProps->password, "p.ä");
    const QByteArray stored = home.preferences();
    QVERIFY(!stored.contains("p.ä"));
    QCOMPARE(ProgramStart(home).load().davProps->password, "p.ä");
    QCOMPARE(home.preferences(), stored);
  }
};
QTEST_GUILESS_MAIN(ConfigLoaderTest)
#include "config_loader_test.moc"
