#include <QTest>

#include "core_logs_page_controller.h"
#include "requests_page_controller.h"

// What the searches of the lists find.
class SearchesTest : public QObject {
  Q_OBJECT
 private slots:
  void findsConnections_data() {
    QTest::addColumn<QString>("query");
    QTest::addColumn<QStringList>("keywords");
    QTest::addColumn<bool>("found");
    QTest::newRow("nothing asked") << "" << QStringList() << true;
    QTest::newRow("host") << " GitHub " << QStringList() << true;
    QTest::newRow("address") << "140.82" << QStringList() << true;
    QTest::newRow("address with a blank") << "140.82 " << QStringList() << false;
    QTest::newRow("wide letters") << "ＧＩＴ　" << QStringList() << true;
    QTest::newRow("process") << "CURL" << QStringList() << true;
    QTest::newRow("across the chain") << "01tarsil" << QStringList() << true;
    QTest::newRow("elsewhere") << "example" << QStringList() << false;
    QTest::newRow("chain and process") << "" << QStringList{"Tarsil", "curl"} << true;
    QTest::newRow("another chain") << "github" << QStringList{"Tarsil", "DIRECT"} << false;
    QTest::newRow("a part of a name") << "" << QStringList{"Tars"} << false;
  }
  void findsConnections() {
    QFETCH(QString, query);
    QFETCH(QStringList, keywords);
    const TrackerInfo connection{
        .metadata = {.network = "tcp", .destinationIP = "140.82.121.4", .host = "github.com", .process = "curl"},
        .chains = {"HK 01", "Tarsil"}};
    QTEST(matchesSearch(connection, query, keywords), "found");
  }

  void findsLines_data() {
    QTest::addColumn<QString>("query");
    QTest::addColumn<QStringList>("keywords");
    QTest::addColumn<bool>("found");
    QTest::newRow("text") << "TIMED" << QStringList() << true;
    QTest::newRow("wide letters") << "ＴＩＭＥＤ　ｏｕｔ" << QStringList() << true;
    QTest::newRow("level") << "warn" << QStringList() << true;
    QTest::newRow("a blank counts") << " dial" << QStringList() << false;
    QTest::newRow("its level") << "" << QStringList{"warning"} << true;
    QTest::newRow("two levels") << "" << QStringList{"warning", "error"} << false;
  }
  void findsLines() {
    QFETCH(QString, query);
    QFETCH(QStringList, keywords);
    QTEST(matchesSearch(Log{.logLevel = LogLevel::warning, .payload = "dial timed out"}, query, keywords), "found");
  }
};
QTEST_GUILESS_MAIN(SearchesTest)
#include "searches_test.moc"
