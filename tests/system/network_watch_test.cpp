#include "network_watch.h"

#include <QTest>

#include "../foundation/result_of.h"
#include "network_reactions.h"
#include "simulated_mac.h"

using namespace std::chrono_literals;

class NetworkWatchTest : public QObject {
  Q_OBJECT
 private slots:
  void tellsOfEachChangeOnce() {
    const SimulatedMac mac({macService("Wi-Fi", 0, {{"ssid", " Café"}}), macService("LAN", 1)});
    auto now = std::chrono::system_clock::now();
    NetworkWatch watch(mac.tools(), [&] { return now; });
    QStringList told;
    connect(&watch, &NetworkWatch::changed, this, [&](const QList<Transport> &transports) {
      QStringList names;
      for (const Transport transport : transports) names.append(nameOf(transport));
      told.append(names.join('+'));
    });
    const auto look = [&](bool wifi, bool lan) {
      mac.change([&](Json &state) {
        state["services"][0]["up"] = wifi;
        state["services"][1]["up"] = lan;
      });
      resultOf(watch.look());
    };

    look(true, true);
    look(true, true);
    look(false, false);
    look(false, true);
    now += 1h;  // the Mac slept, and is slow at first
    const auto setAnswers = [&](const Json &answers) { mac.change([&](Json &state) { state["answers"] = answers; }); };
    setAnswers({{"scutil", {{"exit", 1}}}});
    look(false, true);
    setAnswers(Json::object());
    look(false, true);
    look(true, false);
    mac.change([](Json &state) { state["services"][0]["ssid"] = "Campus"; });  // between two looks
    look(true, false);
    QCOMPARE(told, (QStringList{"wifi+ethernet", "none", "ethernet", "none", "ethernet", "wifi", "wifi"}));

    NetworkTools tools(mac.tools(), 10s, {});
    QCOMPARE(resultOf(readWifiName(tools)), WifiName{.name = "Campus"});
    setAnswers({{"ipconfig", {{"exit", 1}}}});
    QVERIFY(!resultOf(readWifiName(tools)));
  }

  void aMacThatNeedsLongForEachLookIsHeard() {
    const SimulatedMac mac(Json::array({macService("Wi-Fi", 0)}));
    mac.change([](Json &state) { state["delay"] = 1600; });
    NetworkWatch watch(mac.tools());
    int told = 0;
    connect(&watch, &NetworkWatch::changed, this, [&] { ++told; });
    watch.begin();
    QTRY_COMPARE_WITH_TIMEOUT(told, 1, 20000);
  }

  void theWifiNameMayBeKeptSecret() {
    QCOMPARE(parseWifiName("<dictionary> {\n  BSSID : x\n  SSID : <redacted>\n}\n"), WifiName{.isAllowed = false});
    QCOMPARE(parseWifiName("<dictionary> {\n  BSSID : x\n}\n"), WifiName{});
  }

  void aTunnelIsNoPhysicalNetwork() {
    const QList<HardwarePort> ports{{"Wi-Fi", "Wi-Fi", "en0"}, {"Tel", "iPhone USB", "en7"}};
    QVERIFY(hasPhysicalNetwork(transportsOf({"utun4", "en0"}, ports)));
    QVERIFY(!hasPhysicalNetwork(transportsOf({"utun4", "ppp0"}, ports)));
    QVERIFY(!hasPhysicalNetwork(transportsOf({}, ports)));
    QCOMPARE(transportsOf({"en7"}, ports), QList{Transport::mobile});
  }

  void thePreferredInterfaceGivesTheLocalAddress() {
    const LocalInterface wifi{"en0", {QHostAddress("2001:db8::1")}};
    const LocalInterface lan{"en5", {QHostAddress("2001:db8::2"), QHostAddress("192.168.1.5")}};
    const LocalInterface other{"en6", {QHostAddress("2001:db8::3")}};
    QCOMPARE(preferredLocalIp({other, lan, wifi}), "2001:db8::1");
    QCOMPARE(preferredLocalIp({other, {"en0", {}}, lan}), "192.168.1.5");
    QCOMPARE(preferredLocalIp({}), "");
  }
};
QTEST_GUILESS_MAIN(NetworkWatchTest)
#include "network_watch_test.moc"
