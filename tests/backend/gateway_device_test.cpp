#include "gateway_device.h"

#include <QProcess>
#include <QTest>

#include "../state/program_home.h"
#include "failures.h"

using namespace std::chrono_literals;

static const QUrl home1("https://a.example.com/api/v2/gateway"), home2("https://b.example.com/api/v2/gateway");
static const QUrl stranger("https://c.example.com/api/v2/gateway");

static GatewayDeviceRecord recordOf(const QString &id) {
  return {.deviceId = id, .expiresAt = 1000, .keyId = "k", .gateway = home1.toString()};
}

// Stores one record after another until it is killed.
static void storeForEver(const QString &home) {
  LocalSecretStore secrets{AppPaths(home)};
  GatewayDevice device(secrets);
  for (int i = 0;; ++i) {
    const QString id = QString::number(i % 10).repeated(i % 2 ? 10'000 : 10);
    resultOf(device.storeDeviceRecord("token", recordOf(id), device.claimDeviceRecord("token")));
    if (i == 1) puts("stored"), fflush(stdout);
  }
}

class GatewayDeviceTest : public QObject {
  Q_OBJECT

  struct Installation {
    ProgramHome home;
    LocalSecretStore secrets{home.paths()};
    std::chrono::system_clock::time_point now{900s};
    GatewayDevice device{secrets, [this] { return now; }};

    void store(const QString &id) {
      resultOf(device.storeDeviceRecord("token", recordOf(id), device.claimDeviceRecord("token")));
    }
    auto read(const QUrl &gateway = home1, const SecureGatewaySettings &settings = {.keyId = "k"}) {
      return resultOf(device.readDeviceRecord("token", settings, gateway));
    }
  };

 private slots:
  void makesOneKeyForGood() {
    Installation installation;
    const SharedResult<SecretBytes> first(installation.device.loadDeviceSeed()),
        second(installation.device.loadDeviceSeed());
    const QByteArray key = resultOf(first.join());
    QCOMPARE(key.size(), 32);
    QCOMPARE(resultOf(second.join()), key);
    QCOMPARE(resultOf(GatewayDevice(installation.secrets).loadDeviceSeed()), key);

    const QString cut = QString::fromLatin1(base64UrlNoPad(key.left(31)));
    resultOf(installation.secrets.write("subscription_v2.device_seed", cut));
    const QByteArray next = resultOf(installation.device.loadDeviceSeed());
    QCOMPARE(next.size(), 32);
    QVERIFY(next != key);
  }

  void aRecordHoldsForItsTimeAndPlace() {
    Installation installation;
    QVERIFY(!installation.read());
    installation.store("d");
    const SecureGatewaySettings pinned{.keyId = "k", .trustedGateways = {home1, home2}, .hostsPinned = true};
    QCOMPARE(installation.read()->deviceId, "d");
    QVERIFY(installation.read(home2, pinned));
    QVERIFY(installation.read(home2, {.keyId = "k", .trustedGateways = {home2}, .hostsPinned = true}));
    QVERIFY(!installation.read(home2));
    QVERIFY(!installation.read(stranger, pinned));
    QVERIFY(!installation.read(home1, {.keyId = "k", .trustedGateways = {home2}, .hostsPinned = true}));
    QVERIFY(!installation.read(home1, {.keyId = "other"}));

    installation.now += 69s;
    QVERIFY(installation.read());
    installation.now += 1s;
    QVERIFY(!installation.read());
  }

  void theLatestClaimWins() {
    Installation installation;
    GatewayDevice &device = installation.device;
    installation.store("old");
    const int seen = installation.read()->revision;
    const int claim = device.claimDeviceRecord("token");

    // The account signed out and in again.
    QVERIFY(resultOf(device.discardDeviceRecord("token", device.claimDeviceRecord("token"))));
    QVERIFY(!installation.read());
    installation.store("new");
    try {
      resultOf(device.storeDeviceRecord("token", recordOf("late"), claim));
      QFAIL("a late answer was stored");
    } catch (const SubscriptionV2Exception &failure) {
      QCOMPARE(failure.code(), "credential_superseded");
    }
    QVERIFY(!resultOf(device.discardDeviceRecord("token", seen)));
    QCOMPARE(installation.read()->deviceId, "new");
    QVERIFY(resultOf(device.discardDeviceRecord("token", installation.read()->revision)));
    QVERIFY(!installation.read());
  }

  void aKilledProgramLeavesAWholeRecord() {
    Installation installation;
    for (int round = 0; round < 10; ++round) {
      QProcess writer;
      writer.start(QCoreApplication::applicationFilePath(), {"store", installation.home.file("")});
      QVERIFY(writer.waitForReadyRead());
      QTest::qSleep(round);  // so that it dies at another step each time
      writer.kill();
      writer.waitForFinished();
      QVERIFY(installation.read());
    }
  }
};

int main(int argc, char **argv) {
  QCoreApplication application(argc, argv);
  if (application.arguments().value(1) == "store") storeForEver(application.arguments()[2]);
  GatewayDeviceTest test;
  return QTest::qExec(&test, argc, argv);
}
#include "gateway_device_test.moc"
