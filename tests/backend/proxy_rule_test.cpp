#include "proxy_rule.h"

#include <QTest>

#include "app_state.h"

class ProxyRuleTest : public QObject {
  Q_OBJECT
 private slots:
  void followsTheConnectionAndHidesWhatItAsksFor() {
    QStringList lines;
    setLogSink([&](const Log &line) { lines.append(line.payload); });
    AppState state;
    state.patchClashConfigProvider.update([](PatchClashConfig &core) { core.mixedPort = 17980; });
    const QUrl address("https://me:password@api.example.com/sub/key?token=secret");
    QCOMPARE(resolveProxy(address, state), QNetworkProxy(QNetworkProxy::NoProxy));

    state.runTimeProvider.set(0);
    const QNetworkProxy core = resolveProxy(address, state);
    QCOMPARE(core.type(), QNetworkProxy::HttpProxy);
    QCOMPARE(core.port(), 17980);
    QCOMPARE(resolveProxy(QUrl("http://127.0.0.1:9/x"), state), QNetworkProxy(QNetworkProxy::NoProxy));

    setLogSink({});
    QVERIFY(lines.join(u' ').contains("api.example.com"));
    for (const char *secret : {"password", "key", "secret"}) QVERIFY(!lines.join(u' ').contains(secret));
  }
};

QTEST_GUILESS_MAIN(ProxyRuleTest)
#include "proxy_rule_test.moc"
