/*
 * Checks how the daily traffic records are read from a backend's answer and how amounts of bytes
 * are written. The parser sorts, repairs or drops entries, and the two formatters differ in their
 * largest unit.
 */
#include "traffic_log.h"

#include <QTest>

#include "failures.h"

class TrafficLogTest : public QObject {
  Q_OBJECT
 private slots:
  void readsTheDaysNewestFirst() {
    // Seven entries give four records. Those without a usable time and the bare text are dropped.
    const Json data{{{"record_at", 100}, {"d", "5"}, {"u", -5}, {"server_rate", "1.50"}},
                    {{"record_at", 300}, {"d", 7}, {"server_rate", 250'000}},
                    {{"record_at", 200}, {"u", 2}, {"server_rate", "abc"}},
                    {{"record_at", 150}, {"server_rate", -2}},
                    {{"record_at", 0}, {"d", 9}},
                    {{"d", 9}},
                    "a text"};
    // Sorted by time, 300 first. A negative amount becomes 0, the rate 250000 is capped at 100000,
    // -2 is raised to 0, and "abc" leaves the default.
    const QList<TrafficUsageRecord> records{{.download = 7, .recordAt = 300, .rate = 100'000},
                                            {.upload = 2, .recordAt = 200},
                                            {.recordAt = 150, .rate = 0},
                                            {.download = 5, .recordAt = 100, .rate = 1.5}};
    QCOMPARE(parseTrafficLog({{"data", data}}), records);
    QVERIFY_THROWS_EXCEPTION(XboardAuthException, parseTrafficLog({{"data", Json::object()}}));
  }

  void writesAmounts_data() {
    QTest::addColumn<qint64>("bytes");
    QTest::addColumn<QString>("size");
    QTest::addColumn<QString>("gigabytes");
    constexpr qint64 gigabyte = 1 << 30;
    const auto row = [](qint64 bytes, const char *size, const char *gigabytes) {
      QTest::newRow(size) << bytes << size << gigabytes;
    };
    row(-5, "0 B", "0 B");
    row(1536, "1.5 KB", "1.5 KB");
    row(157'286'400, "150 MB", "150 MB");
    // The unit is chosen before the number is rounded, so one byte less than a gigabyte is 1024 MB
    // and not 1 GB.
    row(gigabyte - 1, "1024 MB", "1024 MB");
    row(1.5 * gigabyte, "1.5 GB", "1.5 GB");
    // The second text stops at gigabytes, the first goes on to terabytes, which are its last unit
    // as the next row shows.
    row(2048 * gigabyte, "2 TB", "2048 GB");
    row(1LL << 50, "1024 TB", "1048576 GB");
  }
  void writesAmounts() {
    QFETCH(const qint64, bytes);
    QTEST(formatByteSize(bytes), "size");
    QTEST(formatGigabytes(bytes), "gigabytes");
  }
};
QTEST_GUILESS_MAIN(TrafficLogTest)
#include "traffic_log_test.moc"
