/*
 * Checks how plans are read from a backend's answer and how prices are written. Odd values are fed
 * to the parser, which must drop or default what it can't read but throw if there is no list of
 * plans. Amounts stay whole cents up to the text.
 */
#include "plan.h"

#include <QTest>

#include "../foundation/spoilt_sums.h"
#include "failures.h"

class PlanTest : public QObject {
  Q_OBJECT

  static QList<Plan> read(const Json &data) { return parsePlanList(QUrl("https://a.example.com"), {{"data", data}}); }

 private slots:
  void readsWhatBackendsWrite() {
    // Numbers arrive as text, as fractions or as words. A lone object in place of a list is read
    // as one plan.
    const Json entry{
        {"id", "12"},          {"name", " Pro "},  {"transfer_enable", "150.5"}, {"speed_limit", "fast"},
        {"device_limit", 3.9}, {"reset_price", 0}, {"year_price", "8800"},       {"month_price", 1500},
        {"quarter_price", -1}, {"sell", "true"},   {"renew", nullptr},           {"capacity_limit", "SOLD OUT"}};
    // The name is trimmed, 3.9 devices become 3, and a price of 0 is kept while -1 is dropped. The
    // text "true" doesn't put the plan on sale. The speed limit and the null for renewal leave
    // their defaults.
    const Plan plan{.id = 12,
                    .name = "Pro",
                    .transferEnable = 150.5,
                    .deviceLimit = 3,
                    .prices = {{"month_price", 1500}, {"year_price", 8800}, {"reset_price", 0}},
                    .sell = false,
                    .soldOut = true};
    QCOMPARE(read(entry), QList{plan});
    // The month price leads, although the entry names the reset and the year price before it.
    QCOMPARE(read(entry)[0].prices.begin()->first, "month_price");
    // Of four entries one is left: an id that is no number, a blank name and a bare 7 are skipped
    // without spoiling the rest.
    QCOMPARE(read({{{"id", "abc"}, {"name", "a"}}, {{"id", 1}, {"name", " "}}, 7, {{"id", 2}, {"name", "b"}}}).size(),
             1);
  }

  void offersNothingWithoutAPrice() {
    // The plan itself must survive the unreadable sum, as its first element is taken here; it just
    // has no price to offer.
    for (const char *sum : unreadableSums)
      QVERIFY2(read(withSum({{"id", 1}, {"name", "a"}}, "month_price", sum))[0].prices.isEmpty(), sum);
  }

  void knowsWhatIsSoldOut_data() {
    QTest::addColumn<Json>("capacity");
    QTest::addColumn<bool>("soldOut");
    QTest::newRow("no limit") << Json() << false;
    QTest::newRow("some left") << Json(2) << false;
    QTest::newRow("none left") << Json(0) << true;
    QTest::newRow("too many sold") << Json(-3) << true;
    // An unknown word doesn't block the sale, unlike "SOLD OUT" above.
    QTest::newRow("another word") << Json("unlimited") << false;
  }
  void knowsWhatIsSoldOut() {
    QFETCH(const Json, capacity);
    QTEST(read({{"id", 1}, {"name", "a"}, {"capacity_limit", capacity}})[0].soldOut, "soldOut");
  }

  void refusesAnAnswerWithoutPlans() {
    QVERIFY_THROWS_EXCEPTION(XboardAuthException, read("soon"));
    QVERIFY_THROWS_EXCEPTION(XboardAuthException, parsePlanList({}, Json::object()));
  }

  void writesSumsToTheCent_data() {
    QTest::addColumn<qint64>("cents");
    QTest::addColumn<QString>("text");
    QTest::newRow("whole") << qint64(3000) << "¥30";
    QTest::newRow("with cents") << qint64(1250) << "¥12.50";
    QTest::newRow("one cent") << qint64(1) << "¥0.01";
    // This is 2^53 + 1. A double would round it to an even number and the text would end in .92.
    QTest::newRow("beyond what a real number holds") << qint64(9007199254740993) << "¥90071992547409.93";
  }
  void writesSumsToTheCent() {
    QFETCH(const qint64, cents);
    QTEST(formatYuan(cents), "text");
  }
};
QTEST_GUILESS_MAIN(PlanTest)
#include "plan_test.moc"
