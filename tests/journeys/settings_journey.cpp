#include <QTcpServer>
#include <QTest>

#include "../foundation/free_port.h"
#include "driven_program.h"
#include "records/settings.h"
#include "site.h"

// Who sets something on the page "Advanced" finds that it does what it says.
class SettingsJourney : public QObject {
  Q_OBJECT

  struct Computer : DrivenProgram {
    explicit Computer(const Json &config = look("light"), const QString &account = "noplan@tarsil.test")
        : DrivenProgram(account) {
      giveOwnProxy();
      giveProfile(config);
      answer();
    }
    void answer(Json core = Json::object()) {
      core["hosts"] = {{"site.test", site.address()}};
      changeCore(core);
    }
    void connectNow() {
      click("tarsil-power-button");
      QTRY_COMPARE_WITH_TIMEOUT(text("connection-status"), "Connected", 30000);
    }
    void openSettings(int width = 1280, int height = 2700) {
      resize(width, height);
      click("side-bar-resources");
      item("advanced-geodata-card");
    }
    bool isOn(const QString &name) { return item(name)["value"] == true; }
    void answerWith(const QString &answer) {
      click("dialog-text");
      key(Qt::Key_A, Qt::ControlModifier);
      type(answer);
      click("dialog-confirm");
    }
    bool carries(int port) { return load("site.test", port) == site.page; }
    // What the core was last told by this call.
    Json lastCall(const char *method) const {
      Json arguments;
      for (const QByteArray &line : outside("core-calls.jsonl").split('\n'))
        if (line.contains('"' + QByteArray(method) + '"')) arguments = parseJson(line)["arguments"];
      return arguments;
    }
    QByteArray coreDocument() const { return file("config.yaml"); }

    Site site;
  };

 private slots:
  void aRunningConnectionTakesItOver() {
    Computer it;
    it.open();
    it.connectNow();
    QTRY_VERIFY(it.carries(it.port()));
    it.openSettings();
    it.takePicture("settings-wide");

    for (const auto &[control, key] :
         {std::pair("advanced-allow-lan-switch", "allow-lan"), {"advanced-core-ipv6-switch", "ipv6"}}) {
      it.click(control);
      QTRY_VERIFY(it.lastCall("updateConfig")[key] == true);
    }
    it.click("advanced-stack-mode-tile");
    it.click("dialog-option-0");
    QTRY_VERIFY(it.lastCall("updateConfig")["tun"]["stack"] == "gvisor");

    it.click("advanced-system-proxy-switch");
    QTRY_VERIFY(it.systemProxy() == it.ownProxy);
    it.click("advanced-system-proxy-switch");
    QTRY_VERIFY(it.systemProxy()["port"] == it.port());

    it.click("advanced-bypass-routing-switch");
    QTRY_VERIFY(it.coreDocument().contains("tarsil-bypass-domains"));
    it.click("advanced-bypass-dns-tile");
    it.answerWith("dns.example");
    QVERIFY(it.isShown("dialog-text"));
    it.answerWith(" 10.0.0.53 ");
    QTRY_VERIFY(it.coreDocument().contains("10.0.0.53#DIRECT"));
    QVERIFY(it.carries(it.port()));
  }
};
QTEST_GUILESS_MAIN(SettingsJourney)
#include "settings_journey.moc"
