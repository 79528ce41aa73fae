#include "../widgets/test_services.h"
#include "../widgets/test_window.h"
#include "dns_settings_controller.h"
#include "records/app_settings.h"

class DnsSettingsTest : public QObject {
  Q_OBJECT

  // It outlives the window.
  struct Program : TestProgram {
    ViewRequests pages;
    DnsSettingsController dns{services, pages};

    const Dns &settings() const { return state.patchClashConfigProvider.read().dns; }
    void change(const std::function<void(Dns &)> &change) {
      state.patchClashConfigProvider.update([&](PatchClashConfig &config) { change(config.dns); });
    }
  };

  struct OptionsPage : Program, TestWindow {
    OptionsPage() {
      engine.rootContext()->setContextProperty("asker", &dialogs);
      engine.rootContext()->setContextProperty("pages", &pages);
      show(R"(PageStack { objectName: "stack"; anchors.fill: parent; requests: pages; initialItem: Item {} }
              DialogHost { dialogs: asker })");
      dns.openOptions();
      QTRY_COMPARE(item("stack")->property("busy"), false);
    }
    ~OptionsPage() { TestWindow::window.reset(); }

    void enter(const QString &field, const QString &text) {
      QTRY_VERIFY(item(field));
      click(field);
      press(Qt::Key_A, Qt::ControlModifier);
      type(text);
    }
  };

 private slots:
  void saysWhatIsInForce_data() {
    QTest::addColumn<bool>("overrides");
    QTest::addColumn<bool>("isOn");
    QTest::addColumn<DnsMode>("mode");
    QTest::addColumn<bool>("isForced");
    QTest::addColumn<QString>("notes");
    QTest::newRow("profile's own") << false << true << DnsMode::fakeIp << false << "LocalOverrideInactive";
    QTest::newRow("user's") << true << true << DnsMode::fakeIp << false << "LocalOverrideActive FakeIpActive";
    QTest::newRow("real addresses") << true << true << DnsMode::normal << false << "LocalOverrideActive FakeIpInactive";
    QTest::newRow("off") << false << false << DnsMode::fakeIp << false << "LocalOverrideInactive DnsDisabled";
    QTest::newRow("forced") << false << false << DnsMode::fakeIp << true << "CampusOverrideActive FakeIpActive";
  }
  void saysWhatIsInForce() {
    QFETCH(bool, overrides);
    QFETCH(bool, isOn);
    QFETCH(DnsMode, mode);
    QFETCH(bool, isForced);
    QFETCH(QString, notes);
    Program program;
    program.state.overrideDnsProvider.set(overrides);
    program.change([&](Dns &dns) {
      dns.enable = isOn;
      dns.enhancedMode = mode;
    });
    program.state.appSettingProvider.update([&](AppSettingProps &settings) {
      settings.campusNetworkEnabled = isForced;
      settings.campusHostsByOperator = {{"telecom", {{"a.test", "1.2.3.4"}}}};
    });
    QCOMPARE(program.dns.notes().join(' ').remove("dnsAdvanced"), notes);
    QCOMPARE(program.dns.isForced(), isForced);
  }

  void savesOnlyWhatIsValid() {
    OptionsPage page;
    page.change([](Dns &dns) { dns.fakeIpFilter = {"a.test"}; });
    page.click("dns-advanced-filter-edit");
    page.enter("dns-fake-ip-filter-input", "a.test b.test");
    page.click("dns-fake-ip-filter-save");
    QVERIFY(page.textOf("dns-fake-ip-filter-input").endsWith("b.test"));
    page.enter("dns-fake-ip-filter-input", " *.b.test");
    page.click("dns-fake-ip-filter-save");
    QTRY_COMPARE(page.settings().fakeIpFilter, QStringList("*.b.test"));

    page.click("dns-advanced-range-expansion");
    QTRY_COMPARE(page.item("dns-advanced-range-expansion")->property("share"), 1);
    page.click("dns-advanced-range-edit");
    page.enter("dns-fake-ip-range-input", "10.0.0.0/30");
    page.click("dns-fake-ip-range-save");
    QVERIFY(!page.item("dns-fake-ip-range-input")->property("error").toString().isEmpty());
    page.enter("dns-fake-ip-range-input", "10.0.0.0/8");
    page.click("dns-fake-ip-range-save");
    QTRY_COMPARE(page.settings().fakeIpRange, "10.0.0.0/8");
  }
};
QTEST_MAIN(DnsSettingsTest)
#include "dns_settings_test.moc"
