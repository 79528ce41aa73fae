#include "login_ip_controller.h"

#include <QTest>

#include "account_centre_program.h"
#include "failures.h"

class LoginIpControllerTest : public QObject {
  Q_OBJECT

  inline static const QString email = "classic@tarsil.test", own = "203.0.113.20";
  inline static const char *block = "/api/v2/user/login-ip/block";

  SandboxBackend m_backend;
  MessageCatalog m_texts{"en"};

  static QVariantMap row(LoginIpController &logins, int row) {
    return logins.records()->index(row, 0).data(Qt::UserRole + 1).toMap();
  }
  static int rowOf(LoginIpController &logins, const QString &ip) {
    int found = 0;
    while (found < logins.count() && row(logins, found)["ip"] != ip) ++found;
    return found;
  }
  Json reasonSent() const {
    for (const Json &request : m_backend.requests())
      if (request["path"] == block) return request["body"];
    return {};
  }

 private slots:
  void initTestCase() { QCoreApplication::installTranslator(&m_texts); }
  void cleanup() { m_backend.change(Json::object()); }

  void tellsWhatIsKnownOfAnAddress_data() {
    QTest::addColumn<Json>("record");
    QTest::addColumn<QStringList>("texts");
    const qint64 noon = QDateTime(QDate(2026, 3, 5), QTime(12, 7)).toSecsSinceEpoch();
    QTest::newRow("whole") << Json{{"id", 3},
                                   {"ip", "192.0.2.1"},
                                   {"client_type", "app"},
                                   {"client_name", "Tarsil"},
                                   {"location", "Kyoto"},
                                   {"first_login_at", noon},
                                   {"last_login_at", noon},
                                   {"login_count", 2},
                                   {"is_blocked", 1},
                                   {"reason", "Not me"}}
                           << QStringList{"login-ip-3-app",
                                          "unblock-login-ip-3-192.0.2.1",
                                          "Kyoto · Tarsil · IPv4",
                                          "Last login: 2026-03-05 12:07",
                                          "First sign-in: 2026-03-05 12:07 · 2 logins",
                                          "Reason: Not me"};
    QTest::newRow("bare") << Json{{"ip", "2001:db8::1"}, {"reason", "of an earlier block"}}
                          << QStringList{"login-ip-0-unknown",
                                         "block-login-ip-unknown-2001:db8::1",
                                         "Unknown location · Unknown client · IPv6",
                                         "No successful login recorded",
                                         "0 logins",
                                         ""};
  }
  void tellsWhatIsKnownOfAnAddress() {
    QFETCH(const Json, record);
    const Json data{{"items", Json::array({record})}, {"summary", {{"unique_ip_count", 1}}}};
    m_backend.change({{"answers", {{"/api/v2/user/login-ip/fetch", {{"status", 200}, {"body", {{"data", data}}}}}}}});
    AccountCentreProgram program(m_backend);
    program.open(email);
    QTRY_COMPARE(program.logins.count(), 1);
    QCOMPARE(program.logins.ipCount(), "1");
    const QVariantMap login = row(program.logins, 0);
    QStringList texts;
    for (const char *text : {"name", "actionName", "origin", "lastLogin", "logins", "reason"})
      texts << login[text].toString();
    QTEST(texts, "texts");
  }

  void aBlockedAddressIsKeptOutUntilItIsLetInAgain() {
    AccountCentreProgram program(m_backend);
    program.open(email);
    QTRY_VERIFY(program.logins.count() > 0);
    LoginIpController &logins = program.logins;
    const auto isBlocked = [&] { return row(logins, rowOf(logins, own))["isBlocked"].toBool(); };

    logins.change(rowOf(logins, own));  // and then he thinks better of it
    QVERIFY(!logins.changing());

    program.answer = "  ";
    logins.change(rowOf(logins, own));
    QVERIFY(row(logins, rowOf(logins, own))["isChanging"].toBool());
    QTRY_VERIFY(!logins.changing());
    QVERIFY(isBlocked());
    QCOMPARE(program.toast(), "Login IP blocked");
    QVERIFY(!reasonSent().contains("reason"));
    Start other(m_backend);
    QVERIFY_THROWS_EXCEPTION(XboardAuthException, resultOf(other.session.login(email, password, stayIn)));

    program.answer = true;
    logins.change(rowOf(logins, own));
    QTRY_VERIFY(!logins.changing());
    QVERIFY(!isBlocked());
    resultOf(other.session.login(email, password, stayIn));
  }

  void warnsOfBlockingOnesOwnAddress() {
    AccountCentreProgram program(m_backend);
    program.open(email);
    QTRY_VERIFY(program.logins.count() > 0);
    program.state.networkDetectionProvider.set({.originIpInfo = IpInfo{.ip = own}});
    QStringList warned;
    connect(&program.dialogs, &Dialogs::requested, this, [&](ViewRequest *question) {
      if (question->properties()["isOwn"].toBool()) warned << question->properties()["ip"].toString();
    });
    for (int row = 0; row < program.logins.count(); ++row) program.logins.change(row);
    QCOMPARE(warned, QStringList(own));
  }

  void aRefusalIsToldAndChangesNothing() {
    m_backend.change({{"answers", {{block, {{"status", 403}, {"body", {{"message", "Not this one"}}}}}}}});
    AccountCentreProgram program(m_backend);
    program.open(email);
    QTRY_VERIFY(program.logins.count() > 0);
    program.answer = "reason";
    program.logins.change(rowOf(program.logins, own));
    QTRY_COMPARE(program.toast(), "Not this one");
    QTRY_VERIFY(!program.logins.changing());
    QVERIFY(!row(program.logins, rowOf(program.logins, own))["isBlocked"].toBool());
  }

  void aLostAnswerLeavesNoDoubt() {
    m_backend.change({{"answers", {{block, {{"drop", "after"}}}}}});
    AccountCentreProgram program(m_backend);
    program.open(email);
    QTRY_VERIFY(program.logins.count() > 0);
    program.answer = "reason";
    program.logins.change(rowOf(program.logins, own));
    QTRY_VERIFY(row(program.logins, rowOf(program.logins, own))["isBlocked"].toBool());
  }
};
QTEST_GUILESS_MAIN(LoginIpControllerTest)
#include "login_ip_controller_test.moc"
