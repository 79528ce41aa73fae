/*
 * Checks what becomes of a renewal, a traffic reset and an upgrade, from the action to the
 * checkout, the store or a message. The customer's dialogs are answered at once by the test, and
 * the checkout is replaced by one that notes the plan's name and the period. Each test sets the
 * offer, signs in, prepares the answer and then runs the action until it has ended. The last test
 * reads the text on the next reset from relative dates.
 */
#include "subscription_actions.h"

#include <QTest>

#include "message_catalog.h"
#include "plans_program.h"

using namespace std::chrono_literals;

class SubscriptionActionsTest : public QObject {
  Q_OBJECT

  static constexpr qint64 gigabyte = 1 << 30;
  static constexpr qint64 day = 24 * 60 * 60;

  SandboxBackend m_backend;
  MessageCatalog m_texts{"en"};

  // Answers each dialog at once, and notes which they were.
  struct Customer : PlansProgram {
    Customer(const SandboxBackend &backend, const Json &plan) : PlansProgram(backend, plan) {
      QObject::connect(&dialogs, &Dialogs::requested, [this](ViewRequest *request) {
        asked = request->properties();
        // Runs while the dialog is still open, so a test can change the state between question and
        // answer.
        if (beforeAnswer) beforeAnswer();
        request->answer(answer);
      });
    }
    // The action goes on after the call returns. It has ended when no running action is named any
    // more, and the results may be compared only then.
    void run(const QString &action) {
      actions.run(action);
      QTRY_COMPARE(actions.running(), QString());
    }

    QVariant answer;
    QVariantMap asked;
    std::function<void()> beforeAnswer;
    // Comes last since it uses the catalog and the checkout of the base class, which are built
    // before it.
    SubscriptionActions actions{services, catalog, openPlanOrder, &std::chrono::system_clock::now};
  };

  // Nothing is used of the traffic, so the given gigabytes are also what is left. The blanks
  // around the name are there on purpose: a plan found by its name must match in spite of them.
  static AccountSubscription planWith(qint64 gigabytes, qint64 days) {
    return {.transferEnable = gigabytes * gigabyte,
            .planId = 7,
            .expiredAt = QDateTime::currentSecsSinceEpoch() + days * day,
            .plan = AccountPlan{.name = " Pro "}};
  }

 private slots:
  void initTestCase() { QCoreApplication::installTranslator(&m_texts); }

  void leadsToTheCheckout_data() {
    QTest::addColumn<Json>("plan");
    QTest::addColumn<QString>("action");
    QTest::addColumn<QString>("told");
    const Json pro{{"id", 7}, {"name", "Pro"}, {"year_price", 100}, {"onetime_price", 5}, {"reset_price", 50}};
    // Changes a copy, so the rows don't influence each other.
    const auto with = [&](Json changes) {
      Json plan = pro;
      plan.update(changes);
      return plan;
    };
    QTest::newRow("renewal") << pro << "renew"
                             << "";
    // The offered id is 8 and the account's is 7, so the plan is found by "Pro" alone.
    QTest::newRow("by its name") << with({{"id", 8}}) << "renew"
                                 << "";
    QTest::newRow("not renewable") << with({{"renew", 0}}) << "renew"
                                   << "This plan does not currently support renewal";
    // Without the year price there are the one-time and the reset price left, and neither is a
    // period that can be renewed.
    QTest::newRow("bought once") << with({{"year_price", nullptr}}) << "renew"
                                 << "This plan does not currently support renewal";
    QTest::newRow("reset") << pro << "reset"
                           << "";
    QTest::newRow("no reset") << with({{"reset_price", nullptr}}) << "reset"
                              << "This plan does not currently support traffic reset";
    // Neither the id nor the name fits. The message differs from that of a plan which was found
    // but has no reset price.
    QTest::newRow("unknown plan") << with({{"id", 8}, {"name", "Team"}}) << "reset"
                                  << "The current plan could not be found. Refresh and try again";
  }
  void leadsToTheCheckout() {
    QFETCH(const Json, plan);
    QFETCH(const QString, action);
    QFETCH(const QString, told);
    Customer customer(m_backend, plan);
    customer.signIn(planWith(1, 3));
    // The checkout has its result beforehand, so the action that waits for it can end. False means
    // that nothing was bought.
    customer.bought.succeed(false);
    // The renewal dialog is answered with the chosen period, the one for a reset with a plain yes.
    customer.answer = action == "renew" ? QVariant("year_price") : QVariant(true);
    customer.run(action);
    QCOMPARE(customer.toast(), told);
    const QString period = action == "renew" ? "year_price" : "reset_price";
    const QString name = jsonToText(plan["name"]);
    // A message and an order exclude each other: whoever is told something has not reached the
    // checkout.
    QCOMPARE(customer.orders, told.isEmpty() ? QStringList(name + ' ' + period) : QStringList());
  }

  void aPlanThatIsNoLongerOfferedCanBeRenewed() {
    Customer customer(m_backend, Json::array());
    customer.signIn(planWith(50, 3));
    // The catalog has now seen an empty offer. The renewal below must ask the backend again and
    // not rely on that list.
    QVERIFY(resultOf(customer.catalog.fetchPlans()).isEmpty());  // as the store has just shown it
    const Json own = Json::array({{{"id", 7}, {"name", "Old"}, {"month_price", 100}}});
    m_backend.change({{"answers", {{"/api/v1/user/plan/fetch", {{"status", 200}, {"body", {{"data", own}}}}}}}});
    customer.answer = "month_price";
    customer.bought.succeed(false);
    customer.run("renew");
    // The name is the one from the backend's new answer, not the "Pro" that the account carries.
    QCOMPARE(customer.orders, QStringList("Old month_price"));
  }

  void nothingIsBoughtOffline() {
    Customer customer(m_backend, Json::array());
    customer.signIn(planWith(1, 3));
    customer.state.offlineModeProvider.set(true);
    customer.run("renew");
    QCOMPARE(customer.toast(), "Restore online mode to use this feature");
  }

  void anUpgradeLeadsToTheStore() {
    Customer customer(m_backend, Json::array());
    customer.signIn(planWith(1, 30));
    // With 30 days left, no renewal is offered. The order of the two actions is part of the check.
    QCOMPARE(customer.actions.actions(), QStringList({"upgrade", "reset"}));
    // A refusal has to leave the page as it was; the same action with a yes then changes it.
    customer.answer = false;
    customer.run("upgrade");
    QCOMPARE(customer.state.currentPageLabelProvider.read(), PageLabel::dashboard);
    customer.answer = true;
    customer.run("upgrade");
    QCOMPARE(customer.state.currentPageLabelProvider.read(), PageLabel::profiles);
  }

  void anotherAccountIsSoldNothing() {
    Customer customer(m_backend, {{"id", 7}, {"name", "Pro"}, {"reset_price", 50}});
    customer.signIn(planWith(1, 30));
    customer.answer = true;
    // The account changes while the question is open. The yes was meant for the former one, so it
    // must not lead to an order for the new one. Both plans are alike, so nothing but the account
    // tells them apart. No message appears either.
    customer.beforeAnswer = [&] { customer.signIn(planWith(1, 30), "secure@tarsil.test"); };
    customer.run("reset");
    QCOMPARE(customer.orders, QStringList());
    QCOMPARE(customer.toast(), "");
  }

  // Both columns are seconds counted from the moment of the test.
  void saysWhenTheTrafficBeginsAnewByItself_data() {
    QTest::addColumn<qint64>("expiry");
    QTest::addColumn<qint64>("reset");
    QTest::addColumn<QString>("schedule");
    // 3700 seconds are one hour and 100 seconds. The spare seconds keep the text at "1 hours"
    // although some time passes before it is written.
    QTest::newRow("before the end") << 30 * day << 2 * day + 3700 << "Next traffic reset in 2 days 1 hours";
    // A reset at the very moment of the end counts as none before it.
    QTest::newRow("with the end") << 30 * day << 30 * day << "Your traffic won't reset by itself before the plan ends.";
    QTest::newRow("not known") << 30 * day << -day
                               << "A valid next reset date is not available yet. Please refresh your plan information.";
    // The end is looked at first: a reset date that lies ahead doesn't matter once the plan has
    // expired.
    QTest::newRow("expired")
        << -day << day
        << "Your plan has expired. Renew it first; the reset schedule will follow the updated plan "
           "information.";
  }
  void saysWhenTheTrafficBeginsAnewByItself() {
    QFETCH(const qint64, expiry);
    QFETCH(const qint64, reset);
    const qint64 now = QDateTime::currentSecsSinceEpoch();
    Customer customer(m_backend, Json::array());
    customer.signIn({.expiredAt = now + expiry, .nextResetAt = now + reset});
    QTEST(customer.actions.resetSchedule(), "schedule");
  }
};
QTEST_GUILESS_MAIN(SubscriptionActionsTest)
#include "subscription_actions_test.moc"
