#include "../foundation/spoilt_sums.h"
#include "../state/program_home.h"
#include "solva_customer_session.h"
#include "solva_fields.h"
#include "solva_sms_receipt.h"

// What is known of numbers for verification codes, and how it is kept.
class SolvaSmsRecordsTest : public QObject {
  Q_OBJECT

  static SolvaSmsReceipt receipt(const QString &country = "2") {
    const SolvaSmsCountryPrice price{.countryId = country, .name = "Somewhere", .cents = 150, .available = true};
    return newSolvaSmsReceipt({.applicationId = "1", .name = "Telegram"}, price, "lin@example.com", 4, "");
  }
  // "" if it isn't refused.
  static QString refusalOf(const std::function<void()> &step) {
    try {
      step();
      return {};
    } catch (const FormatError &failure) {
      return failure.what();
    }
  }

 private slots:
  void prices_data() {
    QTest::addColumn<QString>("members");
    QTest::addColumn<qint64>("cents");
    QTest::addColumn<bool>("available");
    const auto row = [](const char *members, qint64 cents, bool available) {
      QTest::newRow(members) << QString(members) << cents << available;
    };
    row(R"("cost": "12.5")", 1250, true);
    row(R"("cost": 3)", 300, true);
    row(R"("cost": 1234567.5)", 123456750, true);
    row(R"("cost": "0.01", "stock": 1)", 1, true);
    for (const char *cost : {"12.345", "-1", "1,00", "", "1e3", "12345678"})
      QTest::addRow("cost \"%s\"", cost) << QString(R"("cost": "%1")").arg(cost) << 0ll << false;
    row(R"("cost": null)", 0, false);
    row(R"("cost": 1, "stock": 0)", 100, false);
    row(R"("cost": 1, "stock": null, "count": "0")", 100, false);
    row(R"("cost": 1, "available": "false")", 100, false);
    row(R"("cost": 1, "countryName": "", "name": "Japan")", 100, false);
    row(R"("cost": 1, "countryName": null, "countryCode": "JP")", 100, true);
  }
  void prices() {
    QFETCH(const QString, members);
    Json json{{"countryId", 2}, {"countryName", "Japan"}};
    json.update(parseJson('{' + members.toUtf8() + '}'));
    const SolvaSmsCountryPrice price = readSolvaSmsCountryPrice(json);
    QCOMPARE(price.countryId, "2");
    QTEST(price.cents, "cents");
    QTEST(price.available, "available");
  }

  void sellsNothingWithoutAPrice() {
    for (const char *sum : wrongPrices)
      QVERIFY2(!readSolvaSmsCountryPrice(withSum({{"countryId", 2}, {"countryName", "Japan"}}, "cost", sum)).available,
               sum);
  }

  void emails() {
    QCOMPARE(normalizeMerchantEmail("  Lin@Example.COM "), "lin@example.com");
    const QString longest = QString("a").repeated(254 - 5) + "@b.cd";
    QCOMPARE(normalizeMerchantEmail(longest), longest);
    for (const QString &text : {'a' + longest, QString("a@b"), QString("a b@c.de"), QString("a\u3000b@c.de")})
      QCOMPARE(refusalOf([&] { normalizeMerchantEmail(text); }), "Invalid merchant email");
  }

  void forgetsNothingOfAReceipt_data() {
    QTest::addColumn<QString>("change");
    QTest::addColumn<bool>("isTaken");
    QTest::newRow("it was paid") << R"({"paid": true, "cents": 160})" << true;
    QTest::newRow("it wasn't sent") << R"({"attempted": false})" << false;
    QTest::newRow("another order") << R"({"orderNo": "SMS87654321"})" << false;
    QTest::newRow("another note") << R"({"remark": "x"})" << false;
    QTest::newRow("another way to pay") << R"({"method": 5})" << false;
  }
  void forgetsNothingOfAReceipt() {
    QFETCH(const QString, change);
    QFETCH(const bool, isTaken);
    const ProgramHome home;
    LocalSecretStore secrets(home.paths());
    SolvaSmsReceiptStore receipts(secrets);
    SolvaSmsReceipt stored = receipt();
    stored.attempted = true;
    stored.orderNo = "SMS12345678";
    resultOf(receipts.save("owner", stored));

    Json json(stored);
    json.update(parseJson(change.toUtf8()));
    const auto next = fromJson<SolvaSmsReceipt>(json);
    const auto saved = QCoro::waitFor(outcomeOf(receipts.save("owner", next)));
    QCOMPARE(saved.value.has_value(), isTaken);
    QCOMPARE(resultOf(receipts.load("owner")), QList{isTaken ? next : stored});
  }

  void makesRoomOnlyOfWhatIsOver() {
    const ProgramHome home;
    LocalSecretStore secrets(home.paths());
    SolvaSmsReceiptStore receipts(secrets);
    SolvaSmsReceipt first;
    for (int country = 1; country <= 100; ++country) {
      SolvaSmsReceipt open = receipt(QString::number(country));
      open.attempted = true;
      if (country == 1) first = open;
      resultOf(receipts.save("owner", open));
    }
    QVERIFY(QCoro::waitFor(outcomeOf(receipts.save("owner", receipt("101")))).failure);
    first.paid = true;
    resultOf(receipts.save("owner", first));
    resultOf(receipts.save("owner", receipt("101")));
    const auto kept = resultOf(receipts.load("owner"));
    QCOMPARE(kept.size(), 100);
    QVERIFY(!kept.contains(first));
  }

  void keepsALoginWhileItHolds() {
    const ProgramHome home;
    LocalSecretStore secrets(home.paths());
    SolvaCustomerSessionStore customers(secrets);
    SolvaCustomerSession session{.email = "lin@example.com",
                                 .token = QString("a1").repeated(32),
                                 .expiresAt = QDateTime::currentDateTimeUtc().addMSecs(300)};
    resultOf(customers.save("owner", session));
    QVERIFY(resultOf(customers.load("owner")) == session);
    QTRY_VERIFY(!session.isValid());
    QVERIFY(!resultOf(customers.load("owner")));
    QCOMPARE(QDir(home.file(".secure-storage")).entryList({"*.secret"}), QStringList());
    QCOMPARE(refusalOf([&] { resultOf(customers.save("owner", session)); }), "Expired merchant session");
    QCOMPARE(refusalOf([&] { resultOf(customers.load("")); }), "Missing owner");
  }
};
QTEST_MAIN(SolvaSmsRecordsTest)
#include "solva_sms_records_test.moc"
