#include "plan_controller.h"

#include <QTest>

#include "../widgets/test_services.h"
#include "failures.h"
#include "shared_result.h"

class PlanControllerTest : public QObject {
  Q_OBJECT

  static constexpr qint64 gigabyte = 1 << 30;

  TestProgram m_program;

  void signIn(const AccountSubscription &subscription) {
    m_program.app.publishSession({.token = "t", .subscription = subscription});
  }

 private slots:
  void writesTheTraffic_data() {
    QTest::addColumn<qint64>("used");
    QTest::addColumn<qint64>("total");
    QTest::addColumn<QStringList>("amounts");
    QTest::addColumn<double>("usage");
    QTest::newRow("some") << 125 * gigabyte << 500 * gigabyte << QStringList{"125 GB", "375 GB", "500 GB"} << 0.25;
    QTest::newRow("nearly 100") << 0LL << qint64(99.96 * gigabyte) << QStringList{"0.0 GB", "100.0 GB", "100.0 GB"}
                                << 0.;
    QTest::newRow("too much") << 60 * gigabyte << 50 * gigabyte << QStringList{"60.0 GB", "0.0 GB", "50.0 GB"} << 1.;
    QTest::newRow("no traffic") << 0LL << 0LL << QStringList{"0.0 GB", "0.0 GB", "0.0 GB"} << 0.;
  }
  void writesTheTraffic() {
    QFETCH(qint64, used);
    QFETCH(qint64, total);
    const PlanController plan(m_program.state, m_program.toasts, {}, {});
    signIn({.upload = used / 4, .download = used - used / 4, .transferEnable = total});
    QTEST(plan.amounts(), "amounts");
    QTEST(plan.usage(), "usage");
  }

  void whyARefreshFailedIsToldOnce() {
    int count = 0;
    SharedResult<bool> answer;
    const auto load = [&]() -> QCoro::Task<bool> {
      ++count;
      return answer.join();
    };
    PlanController plan(m_program.state, m_program.toasts, load, {});
    m_program.state.offlineModeProvider.set(true);
    plan.refresh();
    QCOMPARE(count, 0);

    m_program.state.offlineModeProvider.set(false);
    signIn({});
    plan.refresh();
    plan.refresh();
    QVERIFY(plan.refreshing());
    answer.fail(XboardAuthException(XboardAuthFailure::secureProtocolRejected, "the clock is wrong"));
    QTRY_VERIFY(!plan.refreshing());
    QCOMPARE(count, 1);
    QCOMPARE(m_program.toast(), "the clock is wrong");
  }
};
QTEST_GUILESS_MAIN(PlanControllerTest)
#include "plan_controller_test.moc"
