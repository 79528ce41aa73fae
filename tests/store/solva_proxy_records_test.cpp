#include <QTest>

#include "../foundation/spoilt_sums.h"
#include "proxy_ip_catalog.h"
#include "solva_fields.h"
#include "solva_proxy_receipt.h"

// What the store hears of an IP order, and what it may say.
class SolvaProxyRecordsTest : public QObject {
  Q_OBJECT

  // What is read, or why not.
  static QString readingOf(const std::function<QString()> &read) {
    try {
      return read();
    } catch (const FormatError &failure) {
      return failure.what();
    }
  }

  static SolvaProxyIntent intent() {
    const Json request = canonicalProxyRequest({{"serviceId", "static-datacenter-ipv4"},
                                                {"country", "US"},
                                                {"period", 3},
                                                {"planId", "basic"},
                                                {"quantity", "2"}});
    return newSolvaProxyIntent({.request = request,
                                .quotedCents = 7500,
                                .email = " Lin@Example.com ",
                                .payType = 4,
                                .remark = "for\nthe shop",
                                .payUrl = "https://store.test"});
  }

 private slots:
  void requests_data() {
    QTest::addColumn<QString>("members");
    QTest::addColumn<QString>("request");
    const auto row = [](const char *members, const char *request) {
      QTest::newRow(members) << QString(members) << QString(request);
    };
    row(R"("serviceId":"rotating-mobile","traffic":"10","country":"US")",
        R"({"serviceId":"rotating-mobile","traffic":10})");
    row(R"("serviceId":"static-residential-ipv6","packageId":5,"ispId":" i1 ","city":"")",
        R"({"serviceId":"static-residential-ipv6","country":"US","period":{"unit":"months","value":3},"packageId":"5","ispId":"i1"})");
    row(R"("serviceId":"dedicated-mobile","planId":"dedicated","period":7,"periodUnit":"days")",
        R"({"serviceId":"dedicated-mobile","country":"US","period":{"unit":"days","value":7},"planId":"dedicated","quantity":1})");
    row(R"("serviceId":"dedicated-mobile","period":{"unit":"days","value":3})", "Invalid proxy period");
    row(R"("serviceId":"static-datacenter-ipv4","period":{"unit":"days","value":7})", "Invalid proxy period");
    row(R"("serviceId":"static-datacenter-ipv4","region":"ca")", "Invalid proxy option");
    row(R"("serviceId":"static-datacenter-ipv4","planId":"dedicated")", "Invalid proxy plan");
    row(R"("serviceId":"static-datacenter-ipv4","quantity":1.5)", "Invalid proxy integer");
  }
  void requests() {
    QFETCH(const QString, members);
    QFETCH(const QString, request);
    Json given{{"country", "US"}, {"period", 3}, {"planId", "basic"}, {"quantity", 1}};
    given.update(parseJson('{' + members.toUtf8() + '}'));
    QCOMPARE(readingOf([&] { return QString::fromUtf8(dumpJson(canonicalProxyRequest(given))); }), request);
  }

  void anOrderIsSentAsItWasAgreed() {
    const SolvaProxyIntent agreed = intent();
    const Json sent = agreed.request();
    QCOMPARE(jsonToText(sent["payEmail"]), "lin@example.com");
    QCOMPARE(jsonToText(sent["payRemark"]), "for the shop");
    QVERIFY(intent().sameSelection(agreed));
    QVERIFY(intent().orderNumber() != agreed.orderNumber());
    const SolvaProxyIntent known{
        .requestJson = R"({"payEmail":"lin@example.com","checkoutId":"01234567-89ab-4def-8123-456789abcdef"})"};
    QCOMPARE(known.orderNumber(), "PROXY1506319bb82b614bd0e0959d6b3bc686");
  }

  void storedOrders_data() {
    QTest::addColumn<QString>("change");
    QTest::addColumn<QString>("refusal");
    QTest::newRow("the store has moved") << R"({"payUrl": "https://elsewhere.test"})"
                                         << "";
    QTest::newRow("a page that isn't safe") << R"({"payUrl": "http://store.test"})"
                                            << "Invalid proxy intent";
    QTest::newRow("a number as text") << R"({"quantity": "2"})"
                                      << "Invalid proxy intent";
    QTest::newRow("something else to pay with") << R"({"useWallet": true})"
                                                << "Invalid proxy intent";
    QTest::newRow("another e-mail") << R"({"payEmail": "Lin@example.com"})"
                                    << "Invalid proxy buyer identity";
  }
  void storedOrders() {
    QFETCH(const QString, change);
    QFETCH(const QString, refusal);
    SolvaProxyIntent stored = intent();
    Json request = stored.request();
    request.update(parseJson(change.toUtf8()));
    stored.requestJson = QString::fromUtf8(dumpJson(request));
    QCOMPARE(readingOf([&] { return checkSolvaIntent(stored), QString(); }), refusal);
  }

  void noPriceIsGuessed() {
    for (const char *sum : wrongPrices)
      QVERIFY_THROWS_EXCEPTION(FormatError, readProxyCents(withSum(Json::object(), "data", sum).value("data", Json())));
  }

  void amounts_data() {
    QTest::addColumn<QString>("reading");
    for (const char *bad : {"12.345", "0", "123456789", "-1"}) QTest::newRow(bad) << "Invalid proxy amount";
    QTest::newRow("0.5") << "0.50";
    QTest::newRow("\"012.05\"") << "12.05";
    QTest::newRow("null") << "";
  }
  void amounts() {
    QFETCH(const QString, reading);
    const QString number = intent().orderNumber();
    const Json data{{"payOrder", number}, {"payAmount", parseJson(QTest::currentDataTag())}};
    QCOMPARE(readingOf([&] { return readSolvaProxyPayment(data, number).amountText; }), reading);
  }

  void paymentLinks_data() {
    QTest::addColumn<QString>("code");
    QTest::addColumn<QString>("link");
    QTest::addColumn<QString>("reading");
    const QString web = "https://pay.test/Ab", refusal = "Invalid Solva payment URI";
    QTest::newRow("the first") << web << "alipays://x" << web;
    QTest::newRow("not for QUrl") << ""
                                  << " wxp://f2f0Ab "
                                  << "wxp://f2f0Ab";
    QTest::newRow("with a fragment") << web + "#a"
                                     << ""
                                     << "Unsafe proxy payment payload";
    for (const char *bad : {"http://pay.test/", "https://pay.test:8443/", "https://me@pay.test/", "usdt:TX7n"})
      QTest::newRow(bad) << web << bad << refusal;
  }
  void paymentLinks() {
    QFETCH(const QString, code);
    QFETCH(const QString, link);
    QFETCH(const QString, reading);
    const QString number = intent().orderNumber();
    const Json data{{"payOrder", number}, {"qrcode", code}, {"payurl", link}};
    QCOMPARE(readingOf([&] { return readSolvaProxyPayment(data, number).qrPayload; }), reading);
  }

  void states_data() {
    QTest::addColumn<QString>("answer");
    QTest::addColumn<QString>("label");
    const auto row = [](const char *answer, const char *label) {
      QTest::newRow(answer) << QString(answer) << QString(label);
    };
    row(R"({"orderState":0})", "solvaAwaitingPayment");
    row(R"({"orderState":1})", "solvaWaitingDelivery");
    row(R"({"orderState":1,"deliveryState":"DELIVERED"})", "solvaDelivered");
    row(R"({"orderState":-1})", "solvaClosed");
    row(R"({"orderState":1,"paymentState":"REFUNDED_TO_WALLET"})", "solvaProxyDeliveryReview");
    row(R"({"orderState":-1,"reviewRequired":true})", "solvaProxyDeliveryReview");
    row(R"({"orderState":"1"})", "Invalid proxy order state");
  }
  void states() {
    QFETCH(const QString, answer);
    QFETCH(const QString, label);
    SolvaProxyReceipt receipt{.intent = intent(), .requestAttempted = true, .paymentConfirmed = true};
    const QString number = receipt.intent.orderNumber();
    receipt.payment = SolvaPaymentInfo{.orderNo = number, .amountText = "75.00", .qrPayload = "https://pay.test/"};
    QCOMPARE(readingOf([&] {
               receipt.status = readSolvaProxyStatus(parseJson(answer.toUtf8()), number);
               checkSolvaOrder(receipt);
               return solvaStatusLabel(receipt);
             }),
             label);
  }
};
QTEST_GUILESS_MAIN(SolvaProxyRecordsTest)
#include "solva_proxy_records_test.moc"
