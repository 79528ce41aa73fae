#include "public_ip_lookup.h"

#include <QTest>

#include "../foundation/result_of.h"
#include "../foundation/test_server.h"

// Five services, of which each answers as the test says, or not at all.
class Services {
 public:
  QMap<QByteArray, QByteArray> answers;  // by reader

  std::optional<IpInfo> lookUp(QObject *owner = nullptr) { return resultOf(begin(owner)); }
  QCoro::Task<std::optional<IpInfo>> begin(QObject *owner = nullptr) {
    QList<Deployment::IpService> services;
    for (const QString &reader : {"A", "B", "C", "D", "E"})
      services.append({m_server.url('/' + reader).toString(), reader});
    return lookupPublicIp(m_requests, services, owner);
  }
  qsizetype asked() const { return m_server.requests.size(); }

 private:
  void answer(QTcpSocket &client, const QByteArray &request) const {
    const QByteArray reader = request.mid(5, 1);
    if (answers.value(reader) == "silent") return;
    client.write(answers.contains(reader) ? httpAnswer(200, answers[reader]) : httpAnswer(204, ""));
  }

  TestServer m_server{[this](QTcpSocket &client, const QByteArray &request) { answer(client, request); }};
  HttpClient m_http{&goDirect};
  HttpRequestService m_requests{m_http, m_http, [] { return QString(); }};
};

class PublicIpLookupTest : public QObject {
  Q_OBJECT
 private slots:
  void everyServiceIsUnderstood_data() {
    QTest::addColumn<QByteArray>("reader");
    QTest::addColumn<QByteArray>("answer");
    QTest::newRow("A") << QByteArray("A")
                       << QByteArray(R"({"ip":"1.2.3.4","country_code":"JP","latitude":35.5,"longitude":"139"})");
    QTest::newRow("B") << QByteArray("B")
                       << QByteArray(R"({"query":"1.2.3.4","countryCode":"JP","lat":35.5,"lon":139})");
    QTest::newRow("C") << QByteArray("C")
                       << QByteArray(R"({"ip":"1.2.3.4","cc":"JP","latitude":"35.5","longitude":139})");
    QTest::newRow("E") << QByteArray("E") << QByteArray(R"({"ip":"1.2.3.4","country":"JP","loc":"35.5,139"})");
  }
  void everyServiceIsUnderstood() {
    QFETCH(const QByteArray, reader);
    QFETCH(const QByteArray, answer);
    Services services;
    services.answers[reader] = answer;
    QVERIFY(services.lookUp() == IpInfo({"1.2.3.4", "JP", 35.5, 139}));
  }

  void whoKnowsThePlaceIsPreferred() {
    Services services;
    QVERIFY(!services.lookUp());

    services.answers = {{"A", R"({"ip":"1.1.1.1","country_code":"JP","latitude":91,"longitude":0})"}, {"B", "no json"}};
    QCOMPARE(services.lookUp()->ip, "1.1.1.1");
    services.answers = {{"D", R"({"ip":"2.2.2.2","cc":"JP"})"},
                        {"E", R"({"ip":"3.3.3.3","country":"JP","loc":"1,2,3"})"}};
    QVERIFY(!services.lookUp()->latitude);

    // It doesn't wait for the others, either.
    services.answers["C"] = R"({"ip":"4.4.4.4","cc":"JP","latitude":0,"longitude":0})";
    services.answers["A"] = "silent";
    QCOMPARE(services.lookUp()->ip, "4.4.4.4");
  }

  void itEndsWithItsOwner() {
    Services services;
    for (const char *reader : {"A", "B", "C", "D", "E"}) services.answers[reader] = "silent";
    auto owner = std::make_unique<QObject>();
    auto lookup = services.begin(owner.get());
    QTRY_COMPARE(services.asked(), 5);
    owner.reset();
    QVERIFY(!resultOf(std::move(lookup)));
  }
};
QTEST_GUILESS_MAIN(PublicIpLookupTest)
#include "public_ip_lookup_test.moc"
