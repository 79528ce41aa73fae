#include "gateway_client.h"

#include <QDirIterator>

#include "backend_client.h"
#include "event_log.h"
#include "gateway_errors.h"

using namespace std::chrono_literals;

static const QString user = "secure@tarsil.test", password = "tarsil-sandbox";

class GatewayClientTest : public QObject {
  Q_OBJECT

  // A device on which the account is signed in.
  struct SignedIn : BackendClient {
    auto signIn() { return backend.gateway.loginDevice(host(), user, password); }
    explicit SignedIn(const SandboxBackend &sandbox) : BackendClient(sandbox.deployment) {
      token = resultOf(signIn()).value().token;
    }
    auto ask(const QString &operation) { return backend.gateway.call(host(), operation, token); }

    QString token;
  };

 private slots:
  void signsInReadsAndSignsOut() {
    const SandboxBackend sandbox;
    SignedIn device(sandbox);
    QCOMPARE(jsonToText(resultOf(device.ask("get_summary"))["email"]), user);
    QVERIFY(!resultOf(device.ask("get_nodes"))["nodes"].empty());

    resultOf(device.backend.gateway.revokeDeviceCredential(device.host(), device.token));
    QCOMPARE(gatewayCodeOf(device.ask("get_nodes")), "device_not_registered");
    QCOMPARE(sandbox.gatewayRequests(),
             QStringList({"a login_device", "a get_summary", "a get_nodes", "a revoke_device"}));
  }

  void freesADeviceThatSignedOutWithoutANetwork_data() {
    QTest::addColumn<bool>("again");
    QTest::newRow("for good") << false;
    QTest::newRow("and signed in again") << true;
  }
  void freesADeviceThatSignedOutWithoutANetwork() {
    QFETCH(const bool, again);
    const SandboxBackend sandbox;
    SignedIn device(sandbox);
    const QUrl host = device.host();
    const auto revocations = [&] { return sandbox.gatewayRequests().filter("revoke_device").size(); };
    sandbox.change({{"refuse", {"a", "b"}}});
    QTRY_VERIFY(!isOpen(host));
    QCOMPARE(gatewayCodeOf(device.backend.gateway.revokeDeviceCredential(host, device.token)), "gateway_unavailable");
    QCOMPARE(resultOf(device.secrets.read(gatewayCredentialKey(device.token))), std::nullopt);

    sandbox.change(Json::object());
    QTRY_VERIFY(isOpen(host));
    BackendClient next(sandbox.deployment, device.disk);
    if (again) QVERIFY(resultOf(next.backend.gateway.loginDevice(host, user, password)));
    QVERIFY(resultOf(next.backend.check.checkRemoteConfig(false)).reachableCount() > 0);
    QTRY_COMPARE(revocations(), again ? 0 : 1);
    QTRY_VERIFY(resultOf(next.backend.device.leftDevices()).isEmpty());
    resultOf(next.backend.gateway.revokeLeftDevices());
    QCOMPARE(revocations(), again ? 0 : 1);
  }

  void asksABusyGatewayAgainToFreeADevice() {
    const SandboxBackend sandbox;
    SignedIn device(sandbox);
    SecureGatewayClient &gateway = device.backend.gateway;
    sandbox.change({{"answers", {{"op:revoke_device", {{{"error", "rate_limited"}}}}}}});
    QCOMPARE(gatewayCodeOf(gateway.revokeDeviceCredential(device.host(), device.token)), "rate_limited");
    QCOMPARE(resultOf(device.backend.device.leftDevices()).size(), 1);
    resultOf(gateway.revokeLeftDevices());
    QVERIFY(resultOf(device.backend.device.leftDevices()).isEmpty());
    QCOMPARE(sandbox.gatewayRequests().filter("revoke_device").size(), 2);
  }

  void tellsWhyASignInFails() {
    const SandboxBackend sandbox;
    BackendClient client(sandbox.deployment);
    const auto signIn = [&](const QString &email, const QString &password) {
      return client.backend.gateway.loginDevice(client.host(), email, password);
    };
    QCOMPARE(gatewayCodeOf(signIn(user, "wrong")), "invalid_credentials");
    QVERIFY(!resultOf(signIn("classic@tarsil.test", password)));

    sandbox.change({{"config", {{"subscriptionV2", {{"enabled", false}}}}}});
    resultOf(client.backend.config.load({.forceRefresh = true}));
    QCOMPARE(gatewayCodeOf(signIn(user, password)), "secure_config_disabled");
  }

  void aSignOutWinsOverASignInThatStillRuns() {
    const SandboxBackend sandbox;
    SignedIn device(sandbox);
    sandbox.change({{"answers", {{"op:login_device", {{"delay", 300}}}}}});
    const SharedResult<std::optional<SecureLoginResult>> late(device.signIn());
    QTRY_COMPARE(sandbox.gatewayRequests().count("a login_device"), 2);
    resultOf(device.backend.gateway.revokeDeviceCredential(device.host(), device.token));
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(late.join()));
    QCOMPARE(gatewayCodeOf(device.ask("get_summary")), "device_not_registered");
  }

  void tellsThatTheClockIsWrong() {
    const SandboxBackend sandbox;
    BackendClient client(sandbox.deployment);
    BackendControllers &backend = client.backend;
    SecureGatewayClient late(backend.connected, backend.executor, backend.config, backend.device, client.app,
                             sandbox.deployment.backend.gatewayLabel,
                             [] { return std::chrono::system_clock::now() - 301s; });
    try {
      resultOf(late.loginDevice(client.host(), user, password));
      QFAIL("the clock is wrong");
    } catch (const SubscriptionV2Exception &failure) {
      const QString text = gatewayErrorToUserError(failure, client.host()).userMessage;
      QVERIFY2(text.contains("校准系统时间"), qPrintable(text));
    }
  }

  void asksTheNextHostWhereThatIsSafe_data() {
    QTest::addColumn<Json>("trouble");
    const auto answer = [](const Json &action) {
      return Json{{"answers", {{"a op:get_nodes", action}, {"a op:login_device", action}}}};
    };
    QTest::newRow("host is gone") << Json{{"refuse", {"a"}}};
    QTest::newRow("host hangs up") << answer({{"drop", "after"}});
    QTest::newRow("503") << answer({{"status", 503}});
    QTest::newRow("502 page") << answer({{"status", 502}, {"body", "<html>"}});
  }
  void asksTheNextHostWhereThatIsSafe() {
    QFETCH(const Json, trouble);
    const SandboxBackend sandbox;
    SignedIn device(sandbox);
    const QUrl host = device.host();
    const bool isGone = trouble.contains("refuse");
    sandbox.change(trouble);
    if (isGone) QTRY_VERIFY(!isOpen(host));

    // A sign-in may have taken effect unless the host was never reached.
    QCOMPARE(gatewayCodeOf(device.signIn()), isGone ? "" : "gateway_unavailable");
    QVERIFY(!resultOf(device.ask("get_nodes"))["nodes"].empty());
    QCOMPARE(sandbox.gatewayRequests().last(), "b get_nodes");
  }

  void usesNothingOfASpoiledAnswer_data() {
    QTest::addColumn<QString>("member");
    QTest::addColumn<QString>("code");
    for (const char *member : {"v", "kid", "request_id"})
      QTest::newRow(member) << member << "invalid_response_envelope";
    for (const char *member : {"nonce", "ciphertext", "tag", "signature"})
      QTest::newRow(member) << member << "invalid_server_signature";
  }
  void usesNothingOfASpoiledAnswer() {
    QFETCH(const QString, member);
    const SandboxBackend sandbox;
    SignedIn device(sandbox);
    sandbox.change({{"answers", {{"op:get_summary", {{"tamper", member.toStdString()}}}}}});
    QTEST(gatewayCodeOf(device.ask("get_summary")), "code");
    QCOMPARE(sandbox.gatewayRequests().size(), 2);  // the other host isn't asked to hide it
  }

  void keepsSecretsToTheSecretStore() {
    const SandboxBackend sandbox;
    SignedIn device(sandbox);
    resultOf(device.ask("get_summary"));
    resultOf(device.preferences.pendingWrites());
    const QString key = QString::fromLatin1(base64UrlNoPad(resultOf(device.backend.device.loadDeviceSeed())));
    const QString events = resultOf(EventLog::shared().readAll());
    QVERIFY(events.contains("login_device_decrypt"));
    for (const QString &secret : {device.token, password, key, user}) {
      QVERIFY(!events.contains(secret));
      QDirIterator files(device.home.file(""), QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
      while (files.hasNext()) QVERIFY(!readFile(files.next())->contains(secret.toUtf8()));
    }
  }
};
QTEST_MAIN(GatewayClientTest)
#include "gateway_client_test.moc"
