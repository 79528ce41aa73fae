#include "app_controller.h"

#include <QTest>

#include "account_keys.h"

static SignedInSession sessionOf(const QString &email) {
  return {.endpoint = QUrl("https://a/login"),
          .authData = "auth of " + email,
          .subscription = {.email = email.isEmpty() ? std::nullopt : std::optional(email)}};
}

class AppControllerTest : public QObject {
  Q_OBJECT
 private slots:
  // What is loaded for an account is dropped before the next one shows.
  void dropsWhatBelongedToTheFormerAccount() {
    LiveState state{{}};
    AppController controller(state);
    QStringList events;
    connect(&controller, &AppController::sessionEnding, this, [&] { events.append("session"); });
    connect(&controller, &AppController::accountEnding, this, [&] { events.append("account"); });
    state.sessionGenerationProvider.listen(this, [&](int, int generation) {
      const auto session = state.sessionProvider.read();
      events.append(QStringLiteral("%1 %2").arg(generation).arg(session ? session->authData : "nobody"));
    });

    QCOMPARE(controller.publishSession(sessionOf("a")), 1);
    SignedInSession refreshed = sessionOf("a");
    refreshed.subscription.download = 5;
    controller.publishSession(refreshed);
    controller.publishSession(sessionOf("b"));
    controller.setOfflineMode(true);
    controller.setOfflineMode(true);
    controller.clearSession();

    QCOMPARE(events, (QStringList{"session", "account", "1 auth of a", "session", "2 auth of a", "session", "account",
                                  "3 auth of b", "session", "account", "session", "account", "4 nobody"}));
    QCOMPARE(state.accountSubscriptionProvider.read(), std::nullopt);
    QCOMPARE(state.ruleAccountKeyProvider.read(), std::nullopt);
  }

  void aLateSubscriptionOfAFormerSessionIsDropped() {
    LiveState state{{}};
    AppController controller(state);
    controller.publishSession(sessionOf("a"));
    const auto former = state.sessionProvider.read();
    controller.publishSubscription(former, {.download = 1});
    QCOMPARE(state.accountSubscriptionProvider.read()->download, 1);

    controller.publishSession(sessionOf("a"));
    controller.publishSubscription(former, {.download = 2});
    QCOMPARE(state.accountSubscriptionProvider.read()->download, 0);
  }

  void theRulesKeyComesFromTheFirstNameThatServes() {
    LiveState state{{}};
    AppController controller(state);
    const auto keyFor = [&](const QString &email, const AccountNames &names) {
      controller.publishSession(sessionOf(email), names);
      return state.ruleAccountKeyProvider.read();
    };
    const QString key(64, 'a');
    QCOMPARE(keyFor("e", {.rulesKey = key, .loginName = "l"}), key);
    QCOMPARE(keyFor("e", {.rulesKey = key.toUpper(), .loginName = "l"}), hashAccountRulesKey("e"));
    QCOMPARE(keyFor("", {.rulesKey = key + 'a', .loginName = "l"}), hashAccountRulesKey("l"));
    QCOMPARE(keyFor("", {}), std::nullopt);
  }
};
QTEST_GUILESS_MAIN(AppControllerTest)
#include "app_controller_test.moc"
