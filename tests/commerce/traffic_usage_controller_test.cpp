/*
 * Checks the sums on the traffic page, from a served log to the texts for today, this month and
 * the plan. The clock stands still, the account's refresh is a stub that counts its calls, and the
 * log is fetched from the sandbox backend. The page is opened, refreshed and then emptied by the
 * end of the session.
 */
#include "traffic_usage_controller.h"

#include <QTest>

#include "plans_program.h"

class TrafficUsageControllerTest : public QObject {
  Q_OBJECT

  inline static const char *log = "/api/v1/user/stat/getTrafficLog";
  static constexpr qint64 gigabyte = 1 << 30;

  SandboxBackend m_backend;

  void serve(const Json &answer) const { m_backend.change({{"answers", {{log, answer}}}}); }
  static qint64 secondsAt(const QDateTime &time) { return time.toSecsSinceEpoch(); }

 private slots:
  void addsUpWhatWasCharged() {
    // Twenty minutes past midnight, so a record from 50 minutes earlier, at 23:30, belongs to the
    // day before but to the same month.
    const QDateTime now(QDate(2026, 5, 12), QTime(0, 20));
    const auto record = [](const QDateTime &time, double gigabytes, double rate) {
      return Json{{"record_at", secondsAt(time)}, {"d", qint64(gigabytes * gigabyte)}, {"server_rate", rate}};
    };
    serve({{"status", 200},
           {"body",
            {{"data",
              {record(now, 1.5, 2), record(now.addSecs(-3000), 1, 1), record(now.addMonths(-1), 9, 1),
               record(now.addYears(-1), 9, 1)}}}}});
    BackendClient client(m_backend.deployment);
    int refreshes = 0;
    const auto refresh = [&]() -> QCoro::Task<bool> {
      ++refreshes;
      co_return true;
    };
    TrafficUsageController traffic(client.services, client.backend.api, refresh,
                                   [&] { return std::chrono::system_clock::from_time_t(secondsAt(now)); });
    client.app.publishSession(
        {.endpoint = client.host(),
         .authData = "a",
         .subscription = {.download = 3 * gigabyte, .transferEnable = 150 * gigabyte, .email = "a@tarsil.test"}});
    QVERIFY(traffic.loading());
    client.state.currentPageLabelProvider.set(PageLabel::traffic);
    QTRY_COMPARE(traffic.count(), 4);
    // 1.5 GB at a rate of 2 are charged as 3 GB. The month adds the 1 GB of the evening before,
    // while last month's and last year's May stay out.
    QCOMPARE(traffic.today(), "3 GB");
    QCOMPARE(traffic.thisMonth(), "4 GB");
    // Comes from the account's plan, 150 GB less 3 GB, and not from the records.
    QCOMPARE(traffic.remaining(), "147 GB");
    QCOMPARE(traffic.total(), "150 GB");
    // Opening the page fetches the log alone; the account is refreshed when the user asks for it
    // below.
    QCOMPARE(refreshes, 0);

    serve({{"status", 200}, {"body", {{"data", {record(now, 5, 1)}}}}});
    traffic.refresh();
    QTRY_COMPARE(traffic.today(), "5 GB");
    // The new log replaces the four former records.
    QCOMPARE(traffic.records()->rowCount(), 1);
    QCOMPARE(refreshes, 1);
    client.app.clearSession();
    QCOMPARE(traffic.count(), 0);
    QCOMPARE(traffic.total(), "0 B");
  }
};
QTEST_GUILESS_MAIN(TrafficUsageControllerTest)
#include "traffic_usage_controller_test.moc"
