#include "endpoint.h"

#include <QTest>

#include "event_references.h"

class EndpointTest : public QObject {
  Q_OBJECT
 private slots:
  void readsTheListedHosts() {
    const QByteArray payload =
        R"({"hosts": ["API.example.com", " https://api.example.com/ ", "https://api.example.com:443",)"
        R"("http://10.0.0.1:8080/panel", "ftp://files.example.com", "  ", 7, "https://", "spare.example.com:8443",)"
        R"({"domain": "domain.example.com", "endpoint": "other.example.com"}, {"url": 7, "domain": "no.example.com"}]})";
    QStringList texts;
    for (const QUrl &endpoint : parseHostLists(parseJson(payload))) texts.append(endpoint.toString(QUrl::FullyEncoded));
    const QStringList expected{"https://api.example.com", "https://api.example.com/", "http://10.0.0.1:8080/panel",
                               "https://spare.example.com:8443", "https://domain.example.com"};
    QCOMPARE(texts, expected);
    QCOMPARE(parseHostLists(parseJson(R"(["a.example.com"])")).size(), 1);
    for (const char *none : {"{}", R"({"hosts": {}})", "[]", "7"}) QVERIFY(parseHostLists(parseJson(none)).isEmpty());
  }

  void knowsTheSameHostAgain() {
    const QUrl plain("https://a.example.com");
    const QUrl detailed("https://me:secret@A.example.com:443/panel?token=1");
    QVERIFY(isSameOrigin(plain, detailed));
    QCOMPARE(endpointRef(plain), endpointRef(detailed));
    QCOMPARE(endpointRef(plain).size(), 12);
    for (const char *other : {"https://a.example.com:8443", "http://a.example.com", "https://b.example.com"})
      QVERIFY(!isSameOrigin(plain, QUrl(other)));

    const QList<QUrl> list{QUrl("https://b.example.com"), QUrl("https://c.example.com"), plain};
    QCOMPARE(orderWithPreferred(list, detailed), QList<QUrl>({plain, list[0], list[1]}));
    QCOMPARE(orderWithPreferred(list, QUrl("https://d.example.com")), list);
    QCOMPARE(movedTo(QUrl("http://b.example.com:81/panel"), detailed), QUrl("http://b.example.com:81/panel?token=1"));
  }
};

QTEST_GUILESS_MAIN(EndpointTest)
#include "endpoint_test.moc"
