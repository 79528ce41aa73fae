#include "config_envelope.h"

#include <QTest>

#include "failures.h"
#include "test_operator.h"
#include "verified_remote_config.h"

class ConfigEnvelopeTest : public QObject {
  Q_OBJECT

  const TestOperator us;
  const TestOperator forger;
  const Deployment::Backend keys = us.deployment();

  static QByteArray with(const QByteArray &envelope, const char *key, const Json &value) {
    Json changed = parseJson(envelope);
    changed[key] = value;
    return dumpJson(changed);
  }

 private slots:
  void opensWhatTheOperatorSealed() {
    const QByteArray envelope = us.seal(R"({"b":1,"a":[]})");
    QCOMPARE(dumpJson(openRemoteConfigEnvelope(envelope, keys)), R"({"b":1,"a":[]})");
    QCOMPARE(dumpJson(openRemoteConfigEnvelope(with(envelope, "comment", "x"), keys)), R"({"b":1,"a":[]})");
  }

  void refusesAllElse_data() {
    using Reason = RemoteConfigCipherFailure;
    QTest::addColumn<QByteArray>("envelope");
    QTest::addColumn<Reason>("reason");
    const QByteArray good = us.seal("{}");
    const Json values = parseJson(good);
    auto cipherText = values["ciphertext"].get<std::string>();
    cipherText[0] = cipherText[0] == 'A' ? 'B' : 'A';

    QTest::newRow("empty") << QByteArray() << Reason::invalidEnvelope;
    QTest::newRow("cut off") << good.left(good.size() / 2) << Reason::invalidEnvelope;
    QTest::newRow("a list") << QByteArray("[]") << Reason::invalidEnvelope;
    QTest::newRow("version as text") << with(good, "version", "1") << Reason::invalidEnvelope;
    QTest::newRow("no signature") << with(good, "signature", "") << Reason::invalidEnvelope;
    QTest::newRow("no base64") << with(good, "signature", "?") << Reason::invalidEnvelope;
    QTest::newRow("long nonce") << with(good, "nonce", "AAAAAAAAAAAAAAAAAAAAAA") << Reason::invalidKeyMaterial;
    QTest::newRow("key id in capitals") << with(good, "kid", jsonToText(values["kid"]).toUpper() + "X")
                                        << Reason::keyMismatch;
    QTest::newRow("other signer") << forger.seal("{}") << Reason::keyMismatch;
    QTest::newRow("other signer under our name") << with(forger.seal("{}"), "kid", values["kid"]) << Reason::signature;
    QTest::newRow("changed text") << with(good, "ciphertext", cipherText) << Reason::signature;
    QTest::newRow("signature of another")
        << with(good, "signature", parseJson(us.seal("[]"))["signature"]) << Reason::signature;
    QTest::newRow("other associated data") << us.seal("{}", "x") << Reason::decryption;
    QTest::newRow("a number inside") << us.seal("42") << Reason::invalidPayload;
  }
  void refusesAllElse() {
    QFETCH(const QByteArray, envelope);
    QFETCH(const RemoteConfigCipherFailure, reason);
    try {
      openRemoteConfigEnvelope(envelope, keys);
      QFAIL("it was opened");
    } catch (const RemoteConfigEnvelopeError &failure) {
      QCOMPARE(failure.reason, reason);
    }
  }

  void asksForTheOperatorsWord() {
    QVERIFY(openVerified(us.seal(R"({"Authentication":"Tarsil"})"), keys, false));
    QVERIFY(openVerified(us.seal("[]"), keys, false));
    for (const char *payload : {"{}", R"({"Authentication":"tarsil"})"})
      QVERIFY_THROWS_EXCEPTION(ApiRemoteConfigException, openVerified(us.seal(payload), keys, false));
    QVERIFY_THROWS_EXCEPTION(ApiRemoteConfigException, openVerified(us.publish({}), keys, true));
  }
};

QTEST_GUILESS_MAIN(ConfigEnvelopeTest)
#include "config_envelope_test.moc"
