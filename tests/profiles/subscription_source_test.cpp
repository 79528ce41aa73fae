/*
 * Checks the pure functions that read subscription addresses, response headers and app links, and
 * those that decide where a subscription is fetched and whether the account may use it. Most are
 * driven by tables in which an empty text or a zero stands for input that is refused or can't be
 * read. The link test also runs the listener itself, from the system's event to the offered
 * address, with the log captured.
 */
#include "subscription_source.h"

#include <QFileOpenEvent>
#include <QTest>
#include <QUrl>

#include "app_links.h"
#include "app_log.h"
#include "managed_profile.h"
#include "subscription_access.h"

class SubscriptionSourceTest : public QObject {
  Q_OBJECT
 private slots:
  void addresses() {
    // These are 32 hexadecimal digits in mixed case. The refused addresses each break one rule: 31
    // digits, an extra path segment, another folder name or a scheme that isn't for the web.
    const QString digits = "0123456789abcdefABCDEF0123456789";
    QVERIFY(isVersion2SourceId("tarsil-v2://Key-1/abc"));
    QVERIFY(!isVersion2SourceId("https://tarsil-v2/"));
    QVERIFY(isVersion2HttpForm("https://a.test/morvex/" + digits));
    for (const QString &other : {"https://a.test/morvex/" + digits.chopped(1), "https://a.test/x/morvex/" + digits,
                                 "https://a.test/other/" + digits, "ftp://a.test/morvex/" + digits})
      QVERIFY2(!isVersion2HttpForm(other), qPrintable(other));
  }

  void usage_data() {
    QTest::addColumn<QByteArray>("header");
    QTest::addColumn<qint64>("upload");
    QTest::addColumn<qint64>("expire");
    QTest::newRow("all") << QByteArray("upload=1; download=2; total=10; expire=1700000000;") << 1ll << 1700000000ll;
    // When a header was sent twice, its values arrive joined by a comma. The first value of each
    // key wins, so 3 and 4 are ignored.
    QTest::newRow("sent twice") << QByteArray("upload=1; expire=2, upload=3; expire=4") << 1ll << 2ll;
    QTest::newRow("unreadable") << QByteArray("upload=abc; expire") << 0ll << 0ll;
    QTest::newRow("none") << QByteArray() << 0ll << 0ll;
  }
  void usage() {
    QFETCH(QByteArray, header);
    QTEST(readSubscriptionInfo(header).upload, "upload");
    QTEST(readSubscriptionInfo(header).expire, "expire");
  }

  void fileNames_data() {
    QTest::addColumn<QByteArray>("header");
    QTest::addColumn<QString>("name");
    // The encoded name wins over the plain one and is percent-decoded, so %20 becomes a space.
    QTest::newRow("encoded") << QByteArray("attachment; filename=a.yaml; filename*=UTF-8''My%20Sub") << "My Sub";
    QTest::newRow("plain") << QByteArray("attachment; filename=a.yaml") << "a.yaml";
    // Within quotes a semicolon doesn't end the name, and a backslash only escapes the next
    // character.
    QTest::newRow("quoted") << QByteArray("attachment; filename=\"a; \\\"b\\\".yaml\"; size=3") << "a; \"b\".yaml";
    QTest::newRow("none") << QByteArray("attachment") << "";
  }
  void fileNames() {
    QFETCH(QByteArray, header);
    QTEST(subscriptionFileName(header), "name");
  }

  void links_data() {
    QTest::addColumn<QString>("link");
    QTest::addColumn<QString>("url");
    const auto row = [](const char *name, const char *link, const char *url) {
      QTest::newRow(name) << QString(link) << QString(url);
    };
    // The address is encoded as a whole, so its own & belongs to it and doesn't start another
    // parameter of the link.
    row("offer", "tarsil://install-config?url=https%3A%2F%2Fa.test%2Fs%3Fk%3D1%26n%3D2", "https://a.test/s?k=1&n=2");
    // A link can come from any web page, so only a web address with a host is accepted. Local
    // files and inline data give nothing.
    row("file", "tarsil://install-config?url=file:///etc/passwd", "");
    row("data", "tarsil://install-config?url=data:,x", "");
    row("without host", "tarsil://install-config?url=https:///x", "");
    row("nothing", "tarsil://install-config", "");
    row("something else", "tarsil://open?url=https://a.test", "");
  }
  void links() {
    QFETCH(QString, link);
    QTEST(subscriptionInLink(QUrl(link)), "url");
  }

  void theAddressInALinkIsNotLogged() {
    QString log, offered;
    setLogSink([&](const Log &line) { log += line.payload; });
    // The sink writes to a local string, so it has to be removed before that string goes. Being
    // declared later, the guard runs first.
    const auto unset = qScopeGuard([] { setLogSink({}); });
    AppLinkListener links;
    links.start([&](const QString &url) { offered = url; });
    QFileOpenEvent link(QUrl("tarsil://install-config?url=https%3A%2F%2Fa.test%2FMy%20nodes%2Fsecret"));
    // sendEvent delivers before it returns, so the offer can be checked without waiting.
    QCoreApplication::sendEvent(qApp, &link);
    QCOMPARE(offered, "https://a.test/My nodes/secret");
    // The first half makes sure that the link was logged at all; otherwise an empty log would
    // pass.
    QVERIFY(log.contains("onAppLink") && !log.contains("secret"));
  }

  void theSubscriptionIsAskedForWhereTheAccountIsServed_data() {
    QTest::addColumn<QString>("address");
    QTest::addColumn<QString>("endpoint");
    QTest::addColumn<QString>("result");  // empty if it's refused
    const auto row = [](const char *name, const char *address, const char *endpoint, const char *result) {
      QTest::newRow(name) << QString(address) << QString(endpoint) << QString(result);
    };
    // Scheme, host and port come from the endpoint, path and query from the address. The
    // endpoint's own path, /api, is dropped.
    row("other host", "https://a.test/s?k=1", "https://b.test:8443/api", "https://b.test:8443/s?k=1");
    row("better protected", "http://a.test/s", "https://b.test", "https://b.test/s");
    // Going from http to https is fine, but an address given as https must not be fetched in the
    // clear.
    row("in the clear", "https://a.test/s", "http://b.test", "");
    row("with a password", "https://me:x@a.test/s", "https://b.test", "");
  }
  void theSubscriptionIsAskedForWhereTheAccountIsServed() {
    QFETCH(QString, address);
    QFETCH(QString, endpoint);
    QFETCH(QString, result);
    const SignedInSession session{.endpoint = QUrl(endpoint), .subscription = {.subscribeUrl = QUrl(address)}};
    if (result.isEmpty())
      QVERIFY_THROWS_EXCEPTION(FormatError, resolveV1SubscriptionUrl(session));
    else
      QCOMPARE(resolveV1SubscriptionUrl(session), QUrl(result));
  }

  void access_data() {
    QTest::addColumn<Json>("reply");
    QTest::addColumn<SubscriptionAccess>("access");
    const auto row = [](const char *name, const Json &reply, SubscriptionAccess access) {
      QTest::newRow(name) << reply << access;
    };
    const Json plan{{"plan_id", 1}, {"transfer_enable", 5}, {"expired_at", 2000}};
    const auto with = [&](const Json &changes) {
      Json reply = plan;
      reply.update(changes);
      return reply;
    };
    row("plan", plan, SubscriptionAccess::available);
    row("without end", with({{"expired_at", nullptr}}), SubscriptionAccess::available);
    // The check runs at second 1000, so a plan that ends at that very second is already over.
    row("ended", with({{"expired_at", 1000}}), SubscriptionAccess::expired);
    // A zero isn't copied to expiredAt below, so this has to be recognised from the raw reply,
    // where null means no end and 0 means ended.
    row("ended long ago", with({{"expired_at", 0}}), SubscriptionAccess::expired);
    row("none bought", with({{"plan_id", nullptr}, {"transfer_enable", 0}, {"expired_at", 0}}),
        SubscriptionAccess::notPurchased);
    // A plan without traffic contradicts itself, so it is neither available nor counted as never
    // bought.
    row("no traffic", with({{"transfer_enable", 0}}), SubscriptionAccess::unknown);
    row("unreadable", with({{"plan_id", "x"}}), SubscriptionAccess::unknown);
    row("from the offline cache", Json(), SubscriptionAccess::unknown);
  }
  void access() {
    QFETCH(Json, reply);
    const auto number = [&](const char *key) {
      // The test for an object comes first because operator[] would turn the null reply of the
      // last row into an object before it is copied to `extra`.
      return reply.is_object() && reply[key].is_number() ? reply[key].get<qint64>() : 0;
    };
    AccountSubscription subscription{.transferEnable = number("transfer_enable"), .extra = {reply}};
    if (number("expired_at") > 0) subscription.expiredAt = number("expired_at");
    QTEST(evaluateSubscriptionAccess(subscription, 1000), "access");
  }
};
QTEST_GUILESS_MAIN(SubscriptionSourceTest)
#include "subscription_source_test.moc"
