/*
 * Checks how a backend's summary reply becomes an account subscription. Odd values in single
 * fields are converted or dropped, while a reply without a usable subscription address is refused
 * as a whole.
 */
#include "subscription_summary.h"

#include <QTest>

class SubscriptionSummaryTest : public QObject {
  Q_OBJECT

  const QUrl endpoint{"https://api.example.com"};

 private slots:
  void readsWhatBackendsWrite() {
    // Numbers may come as text, and fractions are cut off, so 3.9 becomes 3. Text that isn't a
    // number gives 0, and a blank email counts as none. The expiry is in milliseconds here and is
    // brought down to seconds, from 1'700'000'000'000 to 1'700'000'000.
    const Json data{{"subscribe_url", " https://sub.example.com/x "},
                    {"u", "12"},
                    {"d", "much"},
                    {"transfer_enable", 3.9},
                    {"email", " "},
                    {"uuid", 7},
                    {"expired_at", 1'700'000'000'000},
                    {"reset_day", nullptr},
                    {"plan", {{"id", 1}, {"name", "Basic"}}}};
    const auto read = parseSubscriptionSummary(endpoint, {{"data", data}});
    QCOMPARE(read.subscribeUrl, QUrl("https://sub.example.com/x"));
    QCOMPARE(read.upload, 12);
    QCOMPARE(read.download, 0);
    QCOMPARE(read.transferEnable, 3);
    QCOMPARE(read.email, std::nullopt);
    QCOMPARE(read.expiredAt, 1'700'000'000);
    QCOMPARE(read.resetDay, std::nullopt);
    QCOMPARE(read.plan->name, "Basic");
    QCOMPARE(read.uuid, "7");
  }

  void refusesAnswersWithoutAnAddress_data() {
    QTest::addColumn<Json>("response");
    QTest::addColumn<QString>("missing");
    QTest::newRow("list") << Json{{"data", Json::array()}} << "data";
    QTest::newRow("no data") << Json::object() << "data";
    // Another scheme, a missing host and a blank text are as bad as no address.
    for (const char *url : {"ftp://a.example.com/x", "https://", " "})
      QTest::newRow(url) << Json{{"data", {{"subscribe_url", url}}}} << "subscribe_url";
  }
  void refusesAnswersWithoutAnAddress() {
    QFETCH(const Json, response);
    QFETCH(const QString, missing);
    try {
      parseSubscriptionSummary(endpoint, response);
      QFAIL("it was read");
    } catch (const XboardAuthException &failure) {
      QCOMPARE(failure.kind, XboardAuthFailure::invalidResponse);
      // The message has to name the field that was missing, `data` or `subscribe_url`, so that a
      // report tells what the backend left out.
      QVERIFY(failure.userMessage.contains(missing));
    }
  }
};
QTEST_GUILESS_MAIN(SubscriptionSummaryTest)
#include "subscription_summary_test.moc"
