#include "traffic_value.h"

#include <QTest>

class TrafficValueTest : public QObject {
  Q_OBJECT
 private slots:
  void writesAmounts_data() {
    QTest::addColumn<double>("bytes");
    QTest::addColumn<QString>("text");
    const auto row = [](double bytes, const char *text) { QTest::newRow(text) << bytes << text; };
    row(0, "0B");
    row(1023, "1023B");
    row(1024, "1KB");
    row(1536, "1.5KB");
    row(1'048'575, "1024KB");
    row(100 << 20, "100MB");
    row(std::pow(1024, 5), "1024TB");
  }
  void writesAmounts() {
    QFETCH(double, bytes);
    QTEST(TrafficValue::fromBytes(bytes).text(), "text");
  }

  void writesRunningTimes() {
    QCOMPARE(formatRunningTime({}), "00:00:00");
    QCOMPARE(formatRunningTime(61'999), "00:01:01");
    QCOMPARE(formatRunningTime(360'000'000), "100:00:00");
    QCOMPARE(formatRunningTime(3'600'000'000), "999:59:59");
  }
};
QTEST_GUILESS_MAIN(TrafficValueTest)
#include "traffic_value_test.moc"
