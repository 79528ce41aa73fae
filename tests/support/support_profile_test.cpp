#include "support_profile.h"

#include <QDateTime>
#include <QTest>

#include "records/account.h"

class SupportProfileTest : public QObject {
  Q_OBJECT

  static constexpr qint64 gigabyte = 1 << 30;
  const qint64 m_nextYear = QDateTime::currentSecsSinceEpoch() / 1000 * 1000 + 30'000'000;

 private slots:
  void initTestCase() { qputenv("TZ", "UTC"); }

  void aGuestIsNobody() {
    const SupportProfile guest = buildSupportSummary(nullptr, "V2.0.1+88", false);
    const Json data{{"logged_in", false}, {"platform", "macOS"}, {"app_version", "2.0.1"}, {"offline_mode", false}};
    QCOMPARE(guest, SupportProfile({.ownerKey = "guest", .data = data}));
  }

  void supportSeesThePlanInItsOrder() {
    SignedInSession session{.authData = "secret"};
    session.subscription = {.upload = gigabyte,
                            .download = 3 * gigabyte / 2,
                            .transferEnable = 2 * gigabyte,
                            .planId = 7,
                            .email = " Lin@Example.com ",
                            .expiredAt = m_nextYear,
                            .speedLimit = 50,
                            .plan = AccountPlan{.id = 7, .name = "Pro"}};
    const SupportProfile profile = buildSupportSummary(&session, "1.4.2", true);
    QCOMPARE(profile.ownerKey, "email:lin@example.com");
    QCOMPARE(profile.email, "Lin@Example.com");
    const QDateTime end = QDateTime::fromSecsSinceEpoch(m_nextYear, Qt::UTC);
    const Json data{{"logged_in", true},
                    {"platform", "macOS"},
                    {"app_version", "1.4.2"},
                    {"offline_mode", true},
                    {"plan", "Pro"},
                    {"plan_id", 7},
                    {"traffic_used_bytes", 5 * gigabyte / 2},
                    {"traffic_total_bytes", 2 * gigabyte},
                    {"traffic_remaining_bytes", 0},
                    {"traffic_used_gb", "2.50"},
                    {"traffic_total_gb", "2.00"},
                    {"expires_at", end.toString("yyyy-MM-ddTHH:mm:ss.000Z")},
                    {"expired", false},
                    {"device_limit", ""},
                    {"speed_limit_mbps", 50}};
    QCOMPARE(dumpJson(profile.data), dumpJson(data));
    QCOMPARE(profile.summary,
             "【账号信息】\n账号：Lin@Example.com\n订阅套餐：Pro\n已用流量：2.50 GB / 2.00 GB\n"
             "剩余流量：0.00 GB\n到期时间：" +
                 end.toString("yyyy-MM-dd HH:mm") + " UTC\n客户端：苹果桌面端（macOS）\n客户端版本：v1.4.2");
  }

  void anAccountWithoutMailHasAnOwnerToo() {
    SignedInSession session{.authData = "secret"};
    const SupportProfile bare = buildSupportSummary(&session, "1", false);
    QCOMPARE(bare.ownerKey, "account:secret");
    QVERIFY(!bare.email);
    QVERIFY(bare.data["expires_at"] == "unlimited");
    QVERIFY(bare.summary->contains("账号：未知\n订阅套餐：暂无有效套餐") && bare.summary->contains("到期时间：不限时"));
    session.subscription.uuid = "u-1";
    QCOMPARE(buildSupportSummary(&session, "1", false).ownerKey, "account:u-1");
  }
};
QTEST_GUILESS_MAIN(SupportProfileTest)
#include "support_profile_test.moc"
