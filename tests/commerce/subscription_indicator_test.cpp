/*
 * Checks the reasons that the indicator gives for a plan with little traffic, a near end or both,
 * and whether it warns. A fixed noon serves as clock for the actions and the indicator, so the
 * dates in the texts don't depend on the day of the test. The account is published after both
 * exist, and the reasons are read from the state that results.
 */
#include "subscription_indicator.h"

#include <QTest>

#include "message_catalog.h"
#include "plans_program.h"

class SubscriptionIndicatorTest : public QObject {
  Q_OBJECT

  static constexpr qint64 gigabyte = 1 << 30;

  MessageCatalog m_texts{"en"};
  SandboxBackend m_backend;

 private slots:
  void saysWhatIsWrong_data() {
    QTest::addColumn<double>("left");
    QTest::addColumn<qint64>("end");
    QTest::addColumn<QStringList>("reasons");
    // Noon in local time lies far from midnight, so a clock change between the days can't move a
    // date in the texts.
    const qint64 noon = QDateTime(QDate(2026, 5, 12), QTime(12, 0)).toSecsSinceEpoch();
    const qint64 day = 24 * 60 * 60;
    const QString low = "Only %1 GB remains, which is below 10 GB. Purchase or renew a plan soon.";
    QTest::newRow("nothing") << 50. << noon + 30 * day
                             << QStringList("Your remaining traffic and plan validity are both in a normal state.");
    // Amounts are rounded here: 5.26 becomes 5.3, and below it 0.456 becomes 0.46.
    QTest::newRow("little traffic") << 5.26 << noon + 30 * day << QStringList(low.arg("5.3"));
    QTest::newRow("hardly any") << 0.456 << noon + 30 * day << QStringList(low.arg("0.46"));
    // Both reasons are given, the traffic first. Traffic that is used up counts as low too.
    QTest::newRow("ends soon") << 0. << noon + 2 * day
                               << QStringList{low.arg("0.00"),
                                              "Your plan expires on 5/14/2026, in less than 7 days. Renew it soon."};
    // After the end, the text on the expiry replaces the one on a near end.
    QTest::newRow("ended") << 50. << noon - 2 * day
                           << QStringList("Your plan expired on 5/10/2026. Renew it to continue using the service.");
  }
  void saysWhatIsWrong() {
    QFETCH(const double, left);
    QFETCH(const qint64, end);
    QCoreApplication::installTranslator(&m_texts);
    PlansProgram program(m_backend, Json::array());
    const auto noon = [] {
      return std::chrono::system_clock::from_time_t(QDateTime(QDate(2026, 5, 12), QTime(12, 0)).toSecsSinceEpoch());
    };
    SubscriptionActions actions(program.services, program.catalog, program.openPlanOrder, noon);
    const SubscriptionIndicator bell(program.services, actions, noon);
    // What is left is turned into what was used: 5.26 GB left of 100 means 94.74 GB downloaded.
    program.signIn({.download = qint64((100 - left) * gigabyte), .transferEnable = 100 * gigabyte, .expiredAt = end});
    QStringList reasons;
    for (const QVariant &reason : bell.reasons()) reasons << reason.toMap()["text"].toString();
    QTEST(reasons, "reasons");
    // The row without trouble still has a text, so the warning can't be told from the number of
    // reasons. The comparison with a QByteArray compares the words, not the pointers.
    QCOMPARE(bell.warning(), QTest::currentDataTag() != QByteArray("nothing"));
  }
};
QTEST_GUILESS_MAIN(SubscriptionIndicatorTest)
#include "subscription_indicator_test.moc"
