/*
 * Checks how long the account's subscription summary is kept and when it is asked for anew. The
 * program's clock is a plain field that the tests move forward, so ages of 29 or 30 seconds need
 * no waiting. Signing in publishes a session, and load() then answers from the snapshot or asks
 * the backend, which the tests tell apart by counting requests at the sandbox.
 */
#include "subscription_snapshot_state.h"

#include "../backend/backend_client.h"
#include "../backend/sandbox_session.h"

using namespace std::chrono_literals;

class SubscriptionSnapshotStateTest : public QObject {
  Q_OBJECT

  struct Program : BackendClient {
    using BackendClient::BackendClient;

    void signIn(const QString &email) { app.publishSession(openSession(backend, email)); }
    auto load(bool force = false) { return snapshots.load({.force = force}); }

    std::chrono::system_clock::time_point now = std::chrono::system_clock::now();
    SubscriptionSummary summary{backend.api, backend.gateway};
    SubscriptionSnapshotState snapshots{summary, state, app, [this] { return now; }};
  };

  // One account is served by the account API and the other by the gateway, so a summary request is
  // recognised by its path or by its operation.
  static qsizetype summariesAskedFor(const SandboxBackend &sandbox) {
    const QList<Json> requests = sandbox.requests();
    return std::count_if(requests.begin(), requests.end(), [](const Json &request) {
      return request["path"] == "/api/v1/user/getSubscribe" || dumpJson(request).contains("get_summary");
    });
  }

 private slots:
  void allViewsShareOneRequest_data() {
    QTest::addColumn<QString>("email");
    QTest::newRow("gateway") << "secure@tarsil.test";
    QTest::newRow("account API") << "classic@tarsil.test";
  }
  void allViewsShareOneRequest() {
    QFETCH(const QString, email);
    const SandboxBackend sandbox;
    Program program(sandbox.deployment);
    program.signIn(email);
    // Both loads start before either is awaited, so the second has to join the first instead of
    // sending its own request.
    const SharedResult<AccountSubscription> first(program.load()), second(program.load());
    QCOMPARE(resultOf(first.join()).email, email);
    QCOMPARE(resultOf(second.join()), resultOf(first.join()));
    // A snapshot is fresh for less than 30 seconds: at 29 it is reused, and one second later it is
    // asked for again.
    program.now += 29s;
    resultOf(program.load());
    QCOMPARE(summariesAskedFor(sandbox), 1);
    program.now += 1s;
    resultOf(program.load());
    QCOMPARE(summariesAskedFor(sandbox), 2);
    resultOf(program.load(true));
    QCOMPARE(summariesAskedFor(sandbox), 3);
  }

  void isNeverThatOfTheAccountBefore() {
    const SandboxBackend sandbox;
    Program program(sandbox.deployment);
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(program.load()));
    program.signIn("secure@tarsil.test");
    // The list holds a single delayed answer, which keeps the first account's request open while
    // the other account signs in.
    sandbox.change({{"answers", {{"op:get_summary", {{{"delay", 300}}}}}}});
    const SharedResult<AccountSubscription> late(program.load());
    QTRY_COMPARE(summariesAskedFor(sandbox), 1);
    program.signIn("classic@tarsil.test");
    QCOMPARE(resultOf(program.load()).email, "classic@tarsil.test");
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(late.join()));
    // The late answer has been dealt with by now and must not have replaced the new account's
    // snapshot.
    QCOMPARE(resultOf(program.load()).email, "classic@tarsil.test");

    program.app.setOfflineMode(true);
    // Offline, even the snapshot that is still fresh isn't handed out.
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(program.load()));
  }

  void isOldOnceThePlanHasExpired() {
    const SandboxBackend sandbox;
    Program program(sandbox.deployment);
    program.signIn("secure@tarsil.test");
    const qint64 seconds = std::chrono::floor<std::chrono::seconds>(program.now.time_since_epoch()).count();
    // The expiry is 3 whole seconds after the rounded-down clock, so the plan is valid 1 second
    // later and over after 3. That is well below 30 seconds, so only the expiry can make the seed
    // old. The reset lies so far ahead that it wouldn't fit into 64 bits as nanoseconds, and it
    // must not disturb the comparison.
    program.snapshots.seed({.email = "seed", .expiredAt = seconds + 3, .nextResetAt = 253'402'300'799});
    program.now += 1s;
    QCOMPARE(resultOf(program.load()).email, "seed");
    program.now += 2s;
    QCOMPARE(resultOf(program.load()).email, "secure@tarsil.test");
  }
};
QTEST_MAIN(SubscriptionSnapshotStateTest)
#include "subscription_snapshot_state_test.moc"
