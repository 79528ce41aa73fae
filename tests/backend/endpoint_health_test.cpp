#include "endpoint_health.h"

#include <QTest>

using namespace std::chrono_literals;

class EndpointHealthTest : public QObject {
  Q_OBJECT

  const QUrl a{"https://a"}, b{"https://b"}, c{"http://c"};
  const QList<QUrl> all{a, b, c};
  std::chrono::system_clock::time_point now{1000h};
  std::optional<ApiEndpointRegistry> registry;

  QList<QUrl> orderOf(bool probe) { return registry->orderEndpointCandidates(all, {.probe = probe}).endpoints; }

 private slots:
  void init() {
    registry.emplace([this] { return now; });
  }

  void beginsWithTheHostThatWillAnswer() {
    QCOMPARE(registry->orderEndpointCandidates(all, {.preferred = QUrl("http://c/path")}).endpoints,
             QList<QUrl>({c, a, b}));
    registry->recordSuccess(b, all);
    registry->recordFailure(a, all);
    QCOMPARE(orderOf(true), QList<QUrl>({b, c, a}));
    QCOMPARE(registry->orderEndpointCandidates({c, b, a, b}, {.allowed = {{a, c}}}).endpoints, QList<QUrl>({c, a}));
    registry->recordSuccess(a, all);
    QCOMPARE(orderOf(false).last(), c);
  }

  void restsLongerAfterEachFailure() {
    registry->recordSuccess(b, all);
    for (const auto pause : {15s, 30s, 60s, 120s, 120s, 120s, 120s, 120s, 120s, 120s}) {
      registry->recordFailure(a, all);
      now += pause - 1s;
      QCOMPARE(orderOf(true).last(), a);
      now += 1s;
      const auto order = registry->orderEndpointCandidates(all, {.probe = true});
      QCOMPARE(order.endpoints.first(), a);
      registry->releaseProbeLease(order.lease);
    }
  }

  void letsOneOperationTryARecoveringHost() {
    registry->recordFailure(a, all);
    now += 1min;
    const auto probing = registry->orderEndpointCandidates(all, {.probe = true});
    QCOMPARE(probing.endpoints.first(), a);
    QVERIFY(probing.lease != 0);
    QCOMPARE(orderOf(true), QList<QUrl>({b, c}));
    QCOMPARE(orderOf(false).last(), a);

    registry->releaseProbeLease(probing.lease);
    const auto next = registry->orderEndpointCandidates(all, {.probe = true});
    QVERIFY(next.lease != 0);
    registry->releaseProbeLease(probing.lease);  // an old one frees nothing
    QCOMPARE(orderOf(true), QList<QUrl>({b, c}));
  }

  void offersAHostToEverybodyAfterAnOutage() {
    for (const QUrl &endpoint : all) registry->recordFailure(endpoint, all);
    now += 1min;
    for (int operation = 0; operation < 20; ++operation) {
      const auto order = registry->orderEndpointCandidates(all, {.probe = true});
      QVERIFY(!order.endpoints.isEmpty());
      QCOMPARE(order.lease != 0, operation < all.size());
    }
  }

  void restsNoLongerIfTheClockIsSetBack() {
    registry->recordFailure(a, all);
    QVERIFY(registry->orderEndpointCandidates(all, {.probe = true}).lease == 0);
    now -= 24h;
    QCOMPARE(orderOf(true).first(), a);
    now -= 24h;  // and nobody holds the right to try it
    QCOMPARE(orderOf(true).first(), a);
  }

  void sparesASingleAttemptTheRecoveringHost() {
    registry->recordFailure(a, all);
    now += 1min;
    const auto order = registry->orderEndpointCandidates(all, {.preferred = a});
    QCOMPARE(order.endpoints, QList<QUrl>({b, c, a}));
    QCOMPARE(order.lease, 0);
  }
};

QTEST_GUILESS_MAIN(EndpointHealthTest)
#include "endpoint_health_test.moc"
