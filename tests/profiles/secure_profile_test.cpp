/*
 * Checks how a device gets its secure profile from the gateway: it registers once, is issued a
 * ticket and redeems that ticket for the profile. The tests script the sandbox's answers with
 * change(), then judge by the result and by the logged requests, each written as host and
 * operation. Where a fetch has to overlap with something else, a SharedResult holds it, so that it
 * is under way while the test withdraws its interest, signs out or destroys the device.
 */
#include "secure_profile.h"

#include "../backend/backend_client.h"

class SecureProfileTest : public QObject {
  Q_OBJECT

  // A device that has the account's token, but isn't registered.
  struct Device : BackendClient {
    explicit Device(const SandboxBackend &sandbox, const QString &email = "secure@tarsil.test")
        : BackendClient(sandbox.deployment), token(sandbox.accountToken(email)) {}

    // The default `wanted` is empty, for a caller who never withdraws. With mayRegister false, a
    // device that turns out to be unregistered gets an error instead of a new registration.
    auto fetch(const Wanted &wanted = {}, bool mayRegister = true) {
      return profiles.fetchSecureProfile({host(), token, mayRegister, wanted});
    }

    QString token;
    SecureProfiles profiles{backend.gateway, backend.device};
  };

 private slots:
  void registersOnceAndRedeemsATicketEachTime() {
    const SandboxBackend sandbox;
    Device device(sandbox);
    const auto first = resultOf(device.fetch()).value();
    QVERIFY(first.content.contains("proxies:"));
    QVERIFY(first.deviceRegistered);
    QVERIFY(first.sourceId.startsWith("tarsil-v2://sandbox-1/"));

    // With host a refusing, the second fetch has to succeed elsewhere. Equal content and source id
    // show that neither depends on the host that served them.
    sandbox.change({{"refuse", {"a"}}});
    const auto second = resultOf(device.fetch()).value();
    QCOMPARE(second.content, first.content);
    QCOMPARE(second.sourceId, first.sourceId);
    QVERIFY(!second.deviceRegistered);
    QCOMPARE(sandbox.gatewayRequests().filter("register").size(), 1);
  }

  void aHostThatDiesInTheMiddle_data() {
    QTest::addColumn<QString>("operation");
    QTest::addColumn<QStringList>("requests");
    QTest::newRow("while it registers") << "register_device" << QStringList{"a register_device"};
    // A ticket isn't carried over to another host: b issues its own before it redeems, while the
    // registration made at a counts there too.
    QTest::newRow("between ticket and profile")
        << "redeem_ticket"
        << QStringList{"a register_device", "a issue_ticket", "a redeem_ticket", "b issue_ticket", "b redeem_ticket"};
  }
  void aHostThatDiesInTheMiddle() {
    QFETCH(const QString, operation);
    const SandboxBackend sandbox;
    Device device(sandbox);
    sandbox.change({{"answers", {{"a op:" + operation.toStdString(), {{"drop", "after"}}}}}});
    // It may have taken effect there, so no other host is asked to register the device as well.
    const bool isSafe = operation != "register_device";
    QCOMPARE(gatewayCodeOf(device.fetch()), isSafe ? "" : "gateway_unavailable");
    QTEST(sandbox.gatewayRequests(), "requests");
    // Only a's answer is dropped, so the next fetch gets through by b, whether or not the first
    // one failed.
    QVERIFY(resultOf(device.fetch()));
    QCOMPARE(sandbox.gatewayRequests().last(), "b redeem_ticket");
  }

  void registersAgainWhenTheGatewayForgotTheDevice() {
    const SandboxBackend sandbox;
    Device device(sandbox);
    resultOf(device.fetch());
    // A list of answers is used up one by one: the first ticket request is refused, and the one
    // after the new registration succeeds.
    sandbox.change({{"answers", {{"op:issue_ticket", {{{"error", "device_not_registered"}}}}}}});
    QVERIFY(resultOf(device.fetch())->deviceRegistered);
    QCOMPARE(sandbox.gatewayRequests().filter("register").size(), 2);

    // An answer outside a list stays in force, so both fetches below are refused. The count
    // remains 2 because neither may register.
    sandbox.change({{"answers", {{"op:issue_ticket", {{"error", "device_not_registered"}}}}}});
    QCOMPARE(gatewayCodeOf(device.fetch({}, false)), "device_not_registered");
    QCOMPARE(gatewayCodeOf(device.fetch({}, false)), "device_not_registered");
    QCOMPARE(sandbox.gatewayRequests().filter("register").size(), 2);
  }

  void registersAgainWhenTheDeviceLostItsKey() {
    const SandboxBackend sandbox;
    Device device(sandbox);
    resultOf(device.fetch());
    // A seed that can't be read counts as a device that isn't registered, although the gateway
    // still knows the old registration.
    resultOf(device.secrets.write("subscription_v2.device_seed", "damaged"));
    QCOMPARE(gatewayCodeOf(device.fetch({}, false)), "device_not_registered");
    QVERIFY(resultOf(device.fetch())->deviceRegistered);
  }

  void anAccountThatIsNotAdmittedHasNone() {
    const SandboxBackend sandbox;
    // Not being admitted gives an empty result and not an error, which resultOf would throw.
    QVERIFY(!resultOf(Device(sandbox, "classic@tarsil.test").fetch()));
  }

  void whoAsksForTheSameJoins() {
    const SandboxBackend sandbox;
    Device device(sandbox);
    bool wanted = true;
    const SharedResult<std::optional<SecureProfile>> left(device.fetch([&] { return wanted; }));
    // The second caller names another host but has the same token, and that is enough to join the
    // running fetch.
    const QUrl otherHost = resultOf(device.backend.api.candidates())[1];
    const SharedResult<std::optional<SecureProfile>> stayed(
        device.profiles.fetchSecureProfile({otherHost, device.token}));
    wanted = false;
    QVERIFY(resultOf(stayed.join()));
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(left.join()));
    // One registration, one ticket and one redemption serve both callers. The one who left must
    // not cancel them for the one who stayed.
    QCOMPARE(sandbox.gatewayRequests().size(), 3);
  }

  void staysRegisteredThoughNobodyWaitedForIt() {
    const SandboxBackend sandbox;
    Device device(sandbox);
    sandbox.change({{"answers", {{"op:register_device", {{"delay", 300}}}}}});
    bool wanted = true;
    const SharedResult<std::optional<SecureProfile>> left(device.fetch([&] { return wanted; }));
    // The request has to be out before the interest is withdrawn, or there would be no
    // registration to keep.
    QTRY_VERIFY(sandbox.gatewayRequests().contains("a register_device"));
    wanted = false;
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(left.join()));
    QVERIFY(!resultOf(device.fetch())->deviceRegistered);
  }

  void aSignOutMeanwhileWins_data() {
    QTest::addColumn<bool>("registers");
    QTest::newRow("while the device registers") << true;
    QTest::newRow("before") << false;
  }
  void aSignOutMeanwhileWins() {
    QFETCH(const bool, registers);
    const SandboxBackend sandbox;
    Device device(sandbox);
    const QUrl host = device.host();
    sandbox.change({{"answers", {{"op:register_device", {{"delay", 300}}}}}});
    const SharedResult<std::optional<SecureProfile>> late(device.fetch());
    // The other row signs out without waiting for the registration to reach the gateway.
    if (registers) QTRY_VERIFY(sandbox.gatewayRequests().contains("a register_device"));
    resultOf(device.backend.gateway.revokeDeviceCredential(host, device.token));
    QCOMPARE(gatewayCodeOf(late.join()), "credential_superseded");
    // A registration that finishes late must not store its credential after the sign-out, or the
    // key would be left behind.
    QCOMPARE(resultOf(device.secrets.read(gatewayCredentialKey(device.token))), std::nullopt);
  }

  void endsQuietlyWithTheProgram() {
    const SandboxBackend sandbox;
    auto device = std::make_unique<Device>(sandbox);
    sandbox.change({{"answers", {{"op:issue_ticket", {{"delay", 60'000}}}}}});
    const SharedResult<std::optional<SecureProfile>> late(device->fetch());
    QTRY_VERIFY(sandbox.gatewayRequests().contains("a issue_ticket"));
    // The fetch still waits for a ticket that is 60 seconds away when its owner goes. The shared
    // result outlives the device and has to end at once with SupersededRequest.
    device.reset();
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(late.join()));
  }
};
QTEST_MAIN(SecureProfileTest)
#include "secure_profile_test.moc"
