#include "gateway_protocol.h"

#include <QTest>

#include "event_references.h"
#include "failures.h"
#include "test_gateway.h"

class GatewayProtocolTest : public QObject {
  Q_OBJECT

  const TestGateway gateway;
  const QByteArray deviceKey = randomBytes(32);
  const SealedRequest request =
      sealRequest(signRequest(newGatewayBody("get_nodes", {{"device_id", "d"}}, {}), deviceKey), gateway.settings());

  // "" if the answer was taken.
  QString refusalOf(const Json &envelope) {
    try {
      openResponse(envelope, request, gateway.settings());
      return {};
    } catch (const SubscriptionV2Exception &failure) {
      return failure.code();
    }
  }

 private slots:
  void derivesTheKeysThatTheServerHas() {
    QByteArray secret;
    for (char i = 0; i < 32; ++i) secret += i;
    const QString id = "000102030405060708090a0b0c0d0e0f";
    const auto key = [&](const QString &direction) {
      const QByteArray bytes = deriveGatewayKey(secret, gateway.settings(), direction, id);
      return bytes.left(16).toHex();
    };
    QCOMPARE(key("request"), "f1dffda2fe7f221b580ab7d5d1b889ac");
    QCOMPARE(key("response"), "bc0864fb2fd0e3c1d159743add3783e1");
    QCOMPARE(shortDigestRef(id), "d65df89f702e");
  }

  void writesValuesInOneWay() {
    const Json value{{"b", {{"z", 1}, {"a", {2, Json{{"y", "ü"}, {"x", nullptr}}}}}}, {"\uFFFD", 3}, {"\U0001F600", 4}};
    QCOMPARE(canonicalJson(value), R"({"b":{"a":[2,{"x":null,"y":"ü"}],"z":1},"😀":4,"�":3})");
  }

  void onlyTheGatewayReadsARequest() {
    const Json body = gateway.open(request.envelope);
    QCOMPARE(jsonToText(body["op"]), "get_nodes");
    QCOMPARE(jsonToText(body["device_id"]), "d");
    Json unsignedBody = body;
    unsignedBody.erase("signature");
    QVERIFY(isSignatureValid(publicSigningKey(deviceKey), canonicalJson(unsignedBody),
                             decodeBase64UrlStrict(body["signature"].get<std::string>())));
    QVERIFY(!dumpJson(request.envelope).contains("get_nodes"));
  }

  void refusesAnAnswerOfWhichAnyByteWasChanged() {
    const QByteArray answer = dumpJson(gateway.answer(request.envelope, R"({"status":1,"data":{"a":1}})"));
    QCOMPARE(refusalOf(parseJson(answer)), "");
    int readable = 0;
    for (qsizetype i = 0; i < answer.size(); ++i)
      for (const char change : {0x01, 0x02, 0x20}) {
        QByteArray changed = answer;
        changed[i] = changed[i] ^ change;
        Json envelope;
        try {
          envelope = parseJson(changed);
        } catch (const FormatError &) {
          continue;
        }
        ++readable;
        const QString code = refusalOf(envelope);
        QVERIFY2(code.startsWith("invalid_"), qPrintable(QStringLiteral("byte %1: %2").arg(i).arg(code)));
      }
    QVERIFY(readable > answer.size());
  }

  void tellsWhyItRefuses_data() {
    QTest::addColumn<Json>("answer");
    QTest::addColumn<QString>("code");
    const auto answer = [&](const char *payload) { return gateway.answer(request.envelope, payload); };
    const auto changed = [&](const char *key, const Json &value) {
      Json envelope = answer(R"({"status":1,"data":{}})");
      envelope[key] = value;
      return envelope;
    };
    const auto changedAndSigned = [&](const char *key, const Json &value) {
      Json envelope = changed(key, value);
      envelope.erase("signature");
      return gateway.sign(envelope);
    };
    Json stray = answer(R"({"status":1,"data":{}})");
    ++stray["signature"].get_ref<std::string &>().back();  // changes bits that belong to no byte
    const SealedRequest other = sealRequest(Json::object(), gateway.settings());
    const QString envelope = "invalid_response_envelope", payload = "invalid_response_payload";

    QTest::newRow("no object") << Json(1) << envelope;
    QTest::newRow("another request's") << gateway.answer(other.envelope, R"({"status":1,"data":{}})") << envelope;
    QTest::newRow("another key's") << changed("kid", "sandbox-2") << envelope;
    QTest::newRow("unsigned") << changed("signature", nullptr) << "invalid_signature";
    QTest::newRow("padded signature") << changed("signature", "AA==") << payload;
    QTest::newRow("signature with stray bits") << stray << payload;
    QTest::newRow("an impostor's") << TestGateway().answer(request.envelope, "{}") << "invalid_server_signature";
    QTest::newRow("a member more") << changed("more", 1) << "invalid_server_signature";
    QTest::newRow("a member in disguise") << changed("\uFEFFkid", 1) << "invalid_server_signature";
    QTest::newRow("no text") << changedAndSigned("ciphertext", "") << "invalid_ciphertext";
    QTest::newRow("no nonce") << changedAndSigned("nonce", 1) << "invalid_nonce";
    QTest::newRow("no tag") << changedAndSigned("tag", nullptr) << "invalid_tag";
    QTest::newRow("short nonce") << changedAndSigned("nonce", "AAAA") << payload;
    QTest::newRow("another text") << changedAndSigned("ciphertext", "AAAA") << payload;
    QTest::newRow("no JSON") << answer("{") << payload;
    QTest::newRow("broken UTF-8") << answer("{\"status\":1,\"data\":{\"a\":\"\xff\"}}") << payload;
    QTest::newRow("a list") << answer("[]") << payload;
    QTest::newRow("data is a list") << answer(R"({"status":1,"data":[]})") << "invalid_response_data";
    QTest::newRow("refused") << answer(R"({"status":0,"error":"rate_limited"})") << "rate_limited";
    QTest::newRow("refused without reason") << answer(R"({"status":0})") << "subscription_v2_rejected";
  }
  void tellsWhyItRefuses() {
    QFETCH(const Json, answer);
    QTEST(refusalOf(answer), "code");
  }
};
QTEST_GUILESS_MAIN(GatewayProtocolTest)
#include "gateway_protocol_test.moc"
