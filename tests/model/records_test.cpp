#include <QTest>

#include "records/account.h"
#include "records/migration.h"
#include "records/view_states.h"

template <class Record>
Record read(const QByteArray &json) {
  return fromJson<Record>(parseJson(json));
}

// The core's report of a connection, with one text in it replaced.
TrackerInfo connection(const QByteArray &old = "", const QByteArray &changed = "") {
  QByteArray report =
      R"({"id":"c1","upload":12.7,"start":"2026-01-02T03:04:05.678901234+08:00","metadata":{"network":"tcp",)"
      R"("sourcePort":"50000","dnsMode":"fake-ip"},"chains":["香港 01","Proxy"],"rule":"DomainSuffix",)"
      R"("rulePayload":"example.com"})";
  return read<TrackerInfo>(old.isEmpty() ? report : report.replace(old, changed));
}

class RecordsTest : public QObject {
  Q_OBJECT
 private slots:
  void aProfileNeedsTwoMembers() {
    const auto profile = read<Profile>(R"({"id":7.9,"autoUpdateDuration":86400000000,"unfoldSet":["a","a"]})");
    QCOMPARE(profile, (Profile{.id = 7, .autoUpdateDuration = std::chrono::hours(24), .unfoldSet = {"a"}}));
    QCOMPARE(read<Profile>(dumpJson(profile)), profile);
    QVERIFY_THROWS_EXCEPTION(FormatError, read<Profile>(R"({"id":7})"));
    QVERIFY_THROWS_EXCEPTION(UnknownText,
                             read<Profile>(R"({"id":7,"autoUpdateDuration":0,"overwriteType":"Standard"})"));
  }

  void groupsAreReadAsTheCoreReportsThem() {
    const auto group =
        read<Group>(R"({"name":"Auto","type":"URLTest","all":[{"name":"HK","type":"Trojan"}],"now":"HK"})");
    QCOMPARE(group.type, GroupType::URLTest);
    QCOMPARE(group.all, (QList<Proxy>{{.name = "HK", .type = "Trojan"}}));
    QVERIFY(!group.hidden);

    const auto provider = read<ExternalProvider>(
        R"({"name":"p","type":"Proxy","count":3,"vehicle-type":"HTTP","update-at":"2026-01-02T03:04:05Z",)"
        R"("subscription-info":{"Upload":1,"Total":9}})");
    QCOMPARE(provider.subscriptionInfo, (SubscriptionInfo{.upload = 1, .total = 9}));
  }

  void connectionsAreReadAsTheCoreReportsThem() {
    const TrackerInfo info = connection();
    QCOMPARE(info.upload, 12);
    QCOMPARE(info.start, QDateTime({2026, 1, 1}, {19, 4, 5, 679}, Qt::UTC));
    QCOMPARE(info.start.timeSpec(), Qt::UTC);
    QCOMPARE(info.metadata.dnsMode, DnsMode::fakeIp);
    QVERIFY(!connection("\"fake-ip\"", "null").metadata.dnsMode);
  }
  void brokenReportsAreRefused_data() {
    QTest::addColumn<QByteArray>("old");
    QTest::addColumn<QByteArray>("changed");
    QTest::newRow("no rule") << QByteArray("\"rule\"") << QByteArray("\"x\"");
    QTest::newRow("port as a number") << QByteArray("\"50000\"") << QByteArray("50000");
    QTest::newRow("DNS mode") << QByteArray("fake-ip") << QByteArray("tun");
    QTest::newRow("chain") << QByteArray("\"Proxy\"") << QByteArray("1");
  }
  void brokenReportsAreRefused() {
    QFETCH(QByteArray, old);
    QFETCH(QByteArray, changed);
    QVERIFY_THROWS_EXCEPTION(FormatError, connection(old, changed));
  }

  void theOfflineCacheKeepsTheSubscriptionButNotTheReply() {
    AccountSubscription subscription{.endpoint = QUrl("https://api.test/login"),
                                     .subscribeUrl = QUrl("https://sub.test/s/key?a=%26"),
                                     .upload = 5,
                                     .token = "tok3n",
                                     .plan = AccountPlan{.id = 3, .name = "Pro"},
                                     .extra = {Json{{"token", "tok3n"}}}};
    const QByteArray stored = dumpJson(subscription);
    const QByteArray brokenAddress = R"({"endpoint":"http://["})";
    subscription.extra = {};
    QCOMPARE(read<AccountSubscription>(stored), subscription);
    QVERIFY_THROWS_EXCEPTION(FormatError, read<AccountSubscription>(brokenAddress));
  }

  void sessionsPrintNoSecrets() {
    const QString text = toText(SignedInSession{
        .token = "s3cret",
        .authData = "s3cret",
        .subscription = {.subscribeUrl = QUrl("https://sub.test/s3cret"), .token = "s3cret", .extra = {Json{"s3cret"}}},
        .extra = {Json{"s3cret"}}});
    QVERIFY2(text.startsWith("SignedInSession(endpoint: , token: ***") && !text.contains("s3cret"), qPrintable(text));
  }
};
QTEST_GUILESS_MAIN(RecordsTest)
#include "records_test.moc"
