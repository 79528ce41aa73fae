/*
 * Compares the texts made for ages, dates and connections with exact strings. The present moment
 * is passed in, so no result depends on the clock. The texts come from a catalog installed as
 * translator for the whole run, so a test that changes its language has to set it back to English.
 */
#include "display_text.h"

#include <QCoreApplication>
#include <QTest>

#include "message_catalog.h"

using namespace std::chrono_literals;

class DisplayTextTest : public QObject {
  Q_OBJECT

  MessageCatalog m_texts{"en"};
  const QDateTime m_now{QDate(2026, 1, 1), QTime(12, 0)};

 private slots:
  void initTestCase() { QCoreApplication::installTranslator(&m_texts); }

  void tellsHowLongAgo_data() {
    QTest::addColumn<std::chrono::seconds>("ago");
    QTest::addColumn<QString>("text");
    // The expected text also names the row.
    const auto row = [](std::chrono::seconds ago, const char *text) { QTest::newRow(text) << ago << text; };
    // A time five minutes ahead still reads as just now.
    row(-5min, "Just now");
    row(59s, "Just now");
    row(60s, "1 minute ago");
    row(59min + 59s, "59 minutes ago");
    row(23h, "23 hours ago");
    row(24h, "1 day ago");
    row(24h * 29, "29 days ago");
    row(24h * 30, "1 month ago");
    // Months count as 30 days and are rounded down: 364 / 30 gives 12. One day more makes it a
    // year.
    row(24h * 364, "12 months ago");
    row(24h * 365, "1 year ago");
  }
  void tellsHowLongAgo() {
    QFETCH(std::chrono::seconds, ago);
    QTEST(relativeTimeText(m_now.addSecs(-ago.count()), m_now), "text");
  }

  void writesDatesAsTheLanguageDoes_data() {
    QTest::addColumn<QString>("date");
    QTest::newRow("en") << "1/31/2026";
    QTest::newRow("zh_CN") << "2026/1/31";
    QTest::newRow("ja") << "2026/1/31";
    QTest::newRow("ru") << "31.01.2026";
  }
  void writesDatesAsTheLanguageDoes() {
    // The row's name is the language code itself.
    m_texts.setLanguage(QTest::currentDataTag());
    QTEST(shortDateText({2026, 1, 31}), "date");
    m_texts.setLanguage("en");
  }

  void describesAConnection() {
    // Sizes go by 1024: 1536 bytes are 1.5KB and 2 << 20 bytes are 2MB. The start lies 300 seconds
    // back, hence 5 minutes.
    TrackerInfo connection{.upload = 1536, .download = 2 << 20, .start = m_now.addSecs(-300)};
    connection.metadata = {.uid = 501,
                           .network = "tcp",
                           .destinationIP = "93.184.216.34",
                           .destinationPort = "443",
                           .host = "example.com",
                           .process = "curl"};
    QCOMPARE(connectionSubtitle(connection, m_now), "5 minutes ago · curl(501) · 1.5KB ↑ 2MB ↓");
    QCOMPARE(connectionAddressText(connection), "tcp://example.com/93.184.216.34:443");

    // Without a process its part goes together with its separator, and without a host the address
    // begins with the IP.
    connection.metadata.uid = 0;
    connection.metadata.process.clear();
    connection.metadata.host.clear();
    QCOMPARE(connectionSubtitle(connection, m_now), "5 minutes ago · 1.5KB ↑ 2MB ↓");
    QCOMPARE(connectionAddressText(connection), "tcp://93.184.216.34:443");
  }
};
QTEST_GUILESS_MAIN(DisplayTextTest)
#include "display_text_test.moc"
