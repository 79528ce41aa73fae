#include <QTest>

#include "driven_program.h"

// Who has a plan sees when it needs something, and is led on.
class PlanJourney : public QObject {
  Q_OBJECT

  static void closeCheckout(DrivenProgram &program) {
    program.item("app-checkout-review");
    program.click("app-checkout-close");
    QTRY_VERIFY(!program.isShown("app-checkout-close"));
  }

 private slots:
  void anExpiredPlanIsRenewedFromTheBell() {
    DrivenProgram program("expired@tarsil.test");
    program.open();
    QCOMPARE(program.text("subscription-status-indicator"), "Plan warning. Click to view details");
    program.click("subscription-status-indicator");
    program.takePicture("plan-expired");
    program.click("subscription-renew-plan");
    program.click("subscription-renewal-period-month_price");
    program.click("app-checkout-review");
    program.click("app-checkout-confirm");  // the wallet pays it alone
    program.item("app-checkout-success");
    program.click("app-checkout-close");
    QTRY_COMPARE(program.text("subscription-status-indicator"), "Plan status is normal. Click to view details");
    QVERIFY(!program.isShown("traffic-renew-plan"));
  }

  void eachActionLeadsOn() {
    DrivenProgram program("classic@tarsil.test");
    const Json needy{{"d", 95LL << 30}, {"expired_at", QDateTime::currentSecsSinceEpoch() + 2 * 86400}};
    program.changeBackend({{"accounts", {{"classic@tarsil.test", needy}}}});
    program.start();
    program.resize(1280, 820);
    program.item("subscription-entry-reminder-close");
    program.takePicture("plan-reminder");
    program.click("subscription-entry-reminder-close");
    program.item("traffic-renew-plan");
    program.takePictures("plan-actions");
    program.resize(1280, 820);

    program.click("traffic-renew-plan");
    program.item("subscription-renewal-period-year_price");
    program.takePicture("plan-renewal");
    program.click("subscription-renewal-period-year_price");
    closeCheckout(program);
    program.click("traffic-reset-plan");
    program.item("subscription-reset-schedule");
    program.takePicture("plan-reset");
    program.click("subscription-reset-continue");
    closeCheckout(program);
    program.click("side-bar-profiles");
    program.click("plan-type-one-time");
    program.click("side-bar-dashboard");
    program.click("traffic-upgrade-plan");
    program.click("subscription-upgrade-confirm");
    program.click("tarsil-plan-1-buy");  // the plan that he has, as if it were new traffic
    program.click("app-checkout-review");
    program.item("app-checkout-confirm");
    QVERIFY(program.text("app-checkout-hint").contains("does not reset used traffic"));
    program.click("app-checkout-close");
    QTRY_VERIFY(!program.isShown("app-checkout-close"));

    program.resize(380, 800);
    program.click("bottom-menu-dashboard");
    program.click("bottom-menu-profiles");
    program.item("tarsil-plan-1");
    QVERIFY(program.placesOf("TypeError").isEmpty());  // the dashboard that was left asks for nothing more
  }

  void whoDoesNotWantToPayCancelsAndBuysAnew() {
    DrivenProgram program;
    const auto balance = [&] {
      return parseJson(program.outside("backend-state.json"))["accounts"]["noplan@tarsil.test"]["balance"].get<int>();
    };
    const auto buy = [&](const QString &plan) {
      program.click("side-bar-profiles");
      program.click("plan-type-one-time");
      program.click("tarsil-plan-" + plan + "-buy");
      program.item("app-checkout-review");
    };
    program.open();
    const int before = balance();
    buy("4");
    program.click("app-checkout-review");
    program.click("app-checkout-confirm");
    program.item("app-checkout-qr");
    program.click("app-checkout-close");
    QCOMPARE(balance(), 0);

    program.click("side-bar-orders");
    const Json orders = parseJson(program.outside("backend-state.json"))["shops"]["noplan@tarsil.test"]["orders"];
    const Json &made = *std::ranges::find_if(orders, [](const Json &order) { return !order["quote"].is_null(); });
    const QString number = jsonToText(made["trade_no"]);
    program.click("order-cancel-" + number);
    program.takePicture("order-cancel");
    program.click("order-cancel-confirm");
    QTRY_COMPARE(balance(), before);
    QTRY_VERIFY(program.item("order-cancel-" + number)["enabled"] == false);
    buy("4");
  }
};
QTEST_GUILESS_MAIN(PlanJourney)
#include "plan_journey.moc"
