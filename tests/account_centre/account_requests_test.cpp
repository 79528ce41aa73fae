#include "account_requests.h"

#include <QTest>

#include "failures.h"

class AccountRequestsTest : public QObject {
  Q_OBJECT

  static Json reply(const Json &items) { return {{"data", {{"items", items}, {"summary", Json::object()}}}}; }

 private slots:
  void readsTheAccount_data() {
    QTest::addColumn<Json>("data");
    QTest::addColumn<qint64>("balance");
    QTest::addColumn<qint64>("end");  // 0: none
    QTest::newRow("whole") << Json{{"email", "a@b.test"}, {"balance", 1234}, {"expired_at", 1800000000}} << 1234LL
                           << 1800000000LL;
    QTest::newRow("in milliseconds") << Json{{"email", "a@b.test"}, {"expired_at", 1800000000000}} << 0LL
                                     << 1800000000LL;
    QTest::newRow("without a plan") << Json{{"email", "a@b.test"}, {"balance", nullptr}, {"expired_at", 0}} << 0LL
                                    << 0LL;
  }
  void readsTheAccount() {
    QFETCH(const Json, data);
    const UserProfileSummary profile = parseUserProfileSummary({{"data", data}});
    QCOMPARE(profile.email, "a@b.test");
    QTEST(profile.balance, "balance");
    QTEST(profile.expiredAt.value_or(0), "end");
  }

  void readsAddresses() {
    const Json bare{{"ip", " 2001:db8::1 "}, {"client_name", " "}, {"login_count", "3"}, {"is_blocked", "1"}};
    const LoginIpRecords list = parseLoginIpRecords(reply(Json::array({bare, Json{{"id", 7}, {"ip", "192.0.2.1"}}})));
    const LoginIpRecord expected{.ip = "2001:db8::1", .ipVersion = 6, .loginCount = 3, .isBlocked = true};
    QVERIFY(list.records[0] == expected);
    QCOMPARE(list.records[1].ipVersion, 4);
    QCOMPARE(list.records[1].id, 7);
  }

  void refusesWhatItCantRead_data() {
    QTest::addColumn<Json>("answer");
    QTest::newRow("no data") << Json::object();
    QTest::newRow("no list") << Json{{"data", {{"summary", Json::object()}}}};
    QTest::newRow("no summary") << Json{{"data", {{"items", Json::array()}}}};
    QTest::newRow("no record") << reply(Json::array({1}));
    QTest::newRow("no address") << reply(Json::array({Json{{"ip", ""}}}));
  }
  void refusesWhatItCantRead() {
    QFETCH(const Json, answer);
    QVERIFY_THROWS_EXCEPTION(XboardAuthException, parseLoginIpRecords(answer));
    QVERIFY_THROWS_EXCEPTION(XboardAuthException, parseUserProfileSummary(answer));
  }
};
QTEST_GUILESS_MAIN(AccountRequestsTest)
#include "account_requests_test.moc"
