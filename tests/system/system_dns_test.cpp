#include "system_dns.h"

#include <QSignalSpy>
#include <QTest>

#include "../state/program_start.h"
#include "simulated_mac.h"

// The start of one that may be killed meanwhile: with its home and a Mac.
const QString killedRun = "killed run";
void addAndTakeAway(const QString &home, const QDir &mac) {
  ProgramStart program{AppPaths(home)};
  SystemDnsOverride dns(CommandRunner(mac.filePath("faulty")), program.store, "223.5.5.5");
  resultOf(dns.setEnabled(true));
  resultOf(dns.setEnabled(false));
}

class SystemDnsTest : public QObject {
  Q_OBJECT

  // One run of the program on a Mac with two networks.
  struct Run : ProgramStart {
    Run(const ProgramHome &home, const SimulatedMac &mac) : ProgramStart(home), dns(mac.tools(), store, "223.5.5.5") {}
    SystemDnsOverride dns;
  };
  static Json networks() {
    return {macService("Wi-Fi", 0, {{"dns", {"10.0.0.1", "10.0.0.2"}}}), macService("Büro 10/100", 1)};
  }
  static void setWifi(const SimulatedMac &mac, bool isUp) {
    mac.change([=](Json &state) { state["services"][0]["up"] = isUp; });
  }
  static QByteArray dnsOf(const SimulatedMac &mac, int service) {
    return dumpJson(mac.read()["services"][service]["dns"]);
  }

 private slots:
  void theResolverComesAndGoes() {
    const SimulatedMac mac(networks());
    const ProgramHome home;
    Run run(home, mac);
    resultOf(run.dns.setEnabled(true));
    QCOMPARE(dnsOf(mac, 0), R"(["10.0.0.1","10.0.0.2","223.5.5.5"])");

    setWifi(mac, false);
    resultOf(run.dns.resync());
    QCOMPARE(dnsOf(mac, 1), R"(["223.5.5.5"])");

    resultOf(run.dns.shutdown());  // of a session that is being left
    resultOf(run.dns.shutdown());  // and then of the program
    run.dns.resume();
    resultOf(run.dns.setEnabled(true));
    QCOMPARE(dnsOf(mac, 0), R"(["10.0.0.1","10.0.0.2"])");
    QCOMPARE(dnsOf(mac, 1), "[]");
  }

  void whatOthersChangedStays() {
    const SimulatedMac mac(networks());
    const ProgramHome home;
    Run run(home, mac);
    resultOf(run.dns.setEnabled(true));
    const auto set = [&](const Json &servers) {
      mac.change([&](Json &state) { state["services"][0]["dns"] = servers; });
    };

    set({"1.1.1.1", "223.5.5.5", "9.9.9.9"});
    resultOf(run.dns.setEnabled(false));
    QCOMPARE(dnsOf(mac, 0), R"(["1.1.1.1","9.9.9.9"])");

    set({"223.5.5.5"});  // the user's own
    resultOf(run.dns.setEnabled(true));
    resultOf(run.dns.setEnabled(false));
    QCOMPARE(dnsOf(mac, 0), R"(["223.5.5.5"])");
  }

  // Some versions of the tool refuse and yet end as if all had gone well.
  void whatWasntGivenBackIsToldAndNotForgotten() {
    const SimulatedMac mac(networks());
    const ProgramHome home;
    Run run(home, mac);
    resultOf(run.dns.setEnabled(true));
    const auto setAnswers = [&](const Json &answers) { mac.change([&](Json &state) { state["answers"] = answers; }); };
    setAnswers({{"networksetup -setdnsservers", {{"out", "Wi-Fi is not a recognized network service.\n"}}}});
    const QSignalSpy told(&run.dns, &SystemDnsOverride::leftBehind);
    resultOf(run.dns.shutdown());
    run.dns.resume();  // the exit was called off, and he needs it still
    QCOMPARE(told.size(), 0);
    resultOf(run.dns.setEnabled(false));
    resultOf(run.dns.resync());
    QCOMPARE(told.size(), 1);
    setAnswers(Json::object());
    resultOf(run.dns.resync());
    QCOMPARE(dnsOf(mac, 0), R"(["10.0.0.1","10.0.0.2"])");
  }

  void aCrashIsMadeGoodByTheNextRun() {
    const SimulatedMac mac(networks());
    const ProgramHome home;
    resultOf(Run(home, mac).dns.setEnabled(true));
    resultOf(Run(home, mac).dns.setEnabled(false));
    QCOMPARE(dnsOf(mac, 0), R"(["10.0.0.1","10.0.0.2"])");
  }

  void aPasswordThatComesAfterTheProgramsEndAddsNothing() {
    const SimulatedMac mac(networks());
    const ProgramHome home;
    mac.change([](Json &state) { state.update({{"administrator", false}, {"prompt", "hang"}}); });
    QProcess program;
    program.start(QCoreApplication::applicationFilePath(), {killedRun, home.paths().homeDirectoryPath(), mac.path("")});
    QTRY_COMPARE(mac.callsOf("osascript"), 1);
    program.kill();
    program.waitForFinished();

    resultOf(Run(home, mac).dns.setEnabled(false));
    mac.change([](Json &state) { state["prompt"] = "grant"; });
    QTRY_COMPARE(mac.callsOf("osascript"), 2);  // the end of the same one
    QCOMPARE(dnsOf(mac, 0), R"(["10.0.0.1","10.0.0.2"])");
  }

  void anyCallMayGoWrong_data() {
    QTest::addColumn<QByteArray>("how");
    for (const char *how : {"fail", "kill before", "kill after"}) QTest::newRow(how) << QByteArray(how);
  }
  void anyCallMayGoWrong() {
    QFETCH(QByteArray, how);
    const SimulatedMac mac(networks());
    const auto dns = [&] { return dnsOf(mac, 0) + dnsOf(mac, 1); };
    const QByteArray before = dns();
    int call = 0;
    do {
      const ProgramHome home;
      const QString path = home.paths().homeDirectoryPath();
      setWifi(mac, false);
      resultOf(Run(home, mac).dns.setEnabled(true));
      setWifi(mac, true);  // which takes over
      mac.setFault(++call, how);
      if (how == "fail")
        addAndTakeAway(path, mac.path(""));
      else
        QProcess::execute(QCoreApplication::applicationFilePath(), {killedRun, path, mac.path("")});
      resultOf(Run(home, mac).dns.resync());
      if (dns() != before) qWarning() << "after call" << call;
      QCOMPARE(dns(), before);
    } while (call <= mac.callsSinceFaultWasSet());
    QVERIFY(call > 3);
  }

  void eachNetworkCostsOnePasswordHoweverOftenItIsUsed() {
    const SimulatedMac mac(networks());
    const ProgramHome home;
    Run run(home, mac);
    mac.change([](Json &state) { state.update({{"administrator", false}, {"prompt", "grant"}}); });
    resultOf(run.dns.setEnabled(true));
    for (const bool isUp : {false, true, false}) {
      setWifi(mac, isUp);
      resultOf(run.dns.resync());
    }
    QCOMPARE(dnsOf(mac, 1), R"(["223.5.5.5"])");
    QCOMPARE(mac.callsOf("osascript"), 2);
    resultOf(run.dns.setEnabled(false));
    QCOMPARE(dnsOf(mac, 0), R"(["10.0.0.1","10.0.0.2"])");
    QCOMPARE(dnsOf(mac, 1), "[]");
    QCOMPARE(mac.callsOf("osascript"), 3);
  }

  // Its name may have changed, and may even be another's by now.
  void theChangedServiceIsFoundAgain() {
    const SimulatedMac mac(networks());
    const ProgramHome home;
    Run run(home, mac);
    resultOf(run.dns.setEnabled(true));
    mac.change([](Json &state) {
      state["services"][0]["name"] = "WLAN";
      state["services"][1].update({{"name", "Wi-Fi"}, {"dns", {"223.5.5.5"}}});
    });
    resultOf(run.dns.setEnabled(false));
    QCOMPARE(dnsOf(mac, 0), R"(["10.0.0.1","10.0.0.2"])");
    QCOMPARE(dnsOf(mac, 1), R"(["223.5.5.5"])");

    resultOf(run.dns.setEnabled(true));
    const Json changed = mac.read();
    mac.change([](Json &state) {
      state.update({{"currentSet", "/Sets/0FF1CE00-0000-4000-8000-000000000000"},
                    {"services", Json::array({macService("WLAN", 9)})}});
    });
    resultOf(run.dns.setEnabled(false));
    mac.write(changed);
    resultOf(run.dns.resync());
    QCOMPARE(dnsOf(mac, 0), R"(["10.0.0.1","10.0.0.2"])");
  }

  void aRefusalIsRespectedUntilTheUserTriesAgain() {
    const SimulatedMac mac(networks());
    const ProgramHome home;
    Run run(home, mac);
    mac.change([](Json &state) { state.update({{"administrator", false}, {"prompt", "cancel"}}); });
    resultOf(run.dns.setEnabled(true));
    resultOf(run.dns.resync());
    QCOMPARE(mac.callsOf("osascript"), 1);
    QCOMPARE(dnsOf(mac, 0), R"(["10.0.0.1","10.0.0.2"])");

    mac.change([](Json &state) { state["prompt"] = "grant"; });
    resultOf(run.dns.setEnabled(false));
    resultOf(run.dns.setEnabled(true));
    QCOMPARE(mac.callsOf("osascript"), 2);
    QCOMPARE(dnsOf(mac, 0), R"(["10.0.0.1","10.0.0.2","223.5.5.5"])");
  }
};

int main(int count, char **texts) {
  QCoreApplication program(count, texts);
  const QStringList arguments = program.arguments();
  if (arguments.value(1) == killedRun) return addAndTakeAway(arguments.value(2), arguments.value(3)), 0;
  SystemDnsTest test;
  return QTest::qExec(&test, count, texts);
}
#include "system_dns_test.moc"
