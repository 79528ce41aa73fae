#include "orders.h"

#include <QTest>

#include "../foundation/spoilt_sums.h"
#include "failures.h"

class OrdersTest : public QObject {
  Q_OBJECT

  const Json older{{"trade_no", "T1"}, {"created_at", 100}, {"total_amount", "1999"}, {"status", "3"}};
  const Json newer{{"trade_no", " T2 "},  {"created_at", 1'700'000'000'000},
                   {"status", 2.9},       {"plan", {{"name", "Basic"}}},
                   {"payment", "Alipay"}, {"paid_at", 0}};

 private slots:
  void readsThemNewestFirst() {
    const QList<XboardOrder> orders{
        {.tradeNo = "T2", .status = 2, .createdAt = 1'700'000'000, .planName = "Basic"},
        {.tradeNo = "T1", .totalAmount = 1999, .status = 3, .createdAt = 100},
    };
    const Json list{older, 7, {{"trade_no", " "}}, newer};
    QCOMPARE(parseOrderList({{"data", list}}), orders);
    QCOMPARE(parseOrderList({{"data", {{"data", list}}}}), orders);
    QVERIFY_THROWS_EXCEPTION(XboardAuthException, parseOrderList({{"data", Json::object()}}));
  }

  void aSumThatIsntToldIsNotZero() {
    for (const char *sum : unreadableSums)
      QVERIFY2(!parseOrderList({{"data", {withSum(older, "total_amount", sum)}}})[0].totalAmount, sum);
  }

  void writesSumsInOneForm() {
    QCOMPARE(formatOrderAmount(123'456), "¥1,234.56");
    QCOMPARE(formatOrderAmount(1'205), "¥12.05");
    QCOMPARE(formatOrderAmount(0), "¥0.00");
    QCOMPARE(formatOrderAmount(-1'205), "-¥12.05");  // a commission that was taken back
  }
};
QTEST_GUILESS_MAIN(OrdersTest)
#include "orders_test.moc"
