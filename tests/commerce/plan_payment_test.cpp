#include <QTest>

#include "../foundation/spoilt_sums.h"
#include "../widgets/test_window.h"
#include "buyer.h"
#include "plan_catalog.h"
#include "plan_order_dialog.h"

// The older way to pay for a plan, on a platform without a checkout of its own.
class PlanPaymentTest : public QObject {
  Q_OBJECT

  struct Payer : Buyer {
    explicit Payer(const SandboxBackend &sandbox) : Buyer(sandbox) {
      view.engine.rootContext()->setContextProperty("asker", &dialogs);
      view.show("DialogHost { dialogs: asker }");
    }
    void open(qint64 id, const QString &period = "month_price") {
      const QList<Plan> plans = resultOf(catalog.fetchPlans());
      const auto plan = std::ranges::find(plans, id, &Plan::id);
      result = SharedResult<bool>(dialog.open(*plan, period));
    }
    QString stage() const {
      for (const char *name : {"loading", "ready", "submitting", "qr", "success", "failure"})
        if (const auto *shown = view.item(QString("payment-") + name); shown && shown->isVisible()) return name;
      return {};
    }

    PlanCatalog catalog{state, app, backend.api};
    PlanOrderDialog dialog{
        services, backend, catalog, orders, changes, [this] { return session.refreshSubscriptionForced(); }, "android"};
    SharedResult<bool> result;
    TestWindow view;
  };

  static Json change(const char *path, Json answer) { return {{std::string("/api/v1/user/order/") + path, answer}}; }

 private slots:
  void paysInTheWindow() {
    SandboxBackend sandbox;
    sandbox.change({{"payAfter", 0}});
    Payer payer(sandbox);
    const qsizetype before = payer.allOrders().size();
    payer.open(2);
    QTRY_COMPARE(payer.stage(), "ready");
    payer.view.click("payment-method-2");
    payer.view.click("create-payment-qr");
    QTRY_COMPARE(payer.stage(), "qr");
    const XboardOrder order = payer.allOrders().first();
    QCOMPARE(payer.view.textOf("payment-qr-code"), "https://pay.invalid/" + order.tradeNo);
    QCOMPARE(order.paymentName, "WeChat Pay");

    // The window grows to its button.
    const auto endOf = [&](const char *name) {
      const QQuickItem *item = payer.view.item(name);
      return item->mapToScene({0, item->height()}).y();
    };
    QTRY_VERIFY(endOf("payment-status") <= endOf("dialog-body"));
    payer.view.click("payment-status");
    QTRY_COMPARE(payer.stage(), "success");
    QTRY_COMPARE(payer.present()->subscription.planId, 2);
    payer.view.click("payment-done");
    QVERIFY(resultOf(payer.result.join()));
    QCOMPARE(payer.allOrders().size(), before + 1);
  }

  void closesWhenHeIsSignedOut() {
    const SandboxBackend sandbox;
    Payer payer(sandbox);
    payer.open(2);
    QTRY_COMPARE(payer.stage(), "ready");
    payer.app.clearSession();
    QVERIFY(!resultOf(payer.result.join()));
    QTRY_COMPARE(payer.stage(), "");
  }

  void aLostAnswerMakesNoSecondOrder_data() {
    QTest::addColumn<QString>("lost");
    QTest::addColumn<bool>("ended");
    QTest::newRow("of the order") << "after" << false;
    QTest::newRow("of the order, and the program ended") << "after" << true;
    QTest::newRow("with the request") << "before" << false;
  }
  void aLostAnswerMakesNoSecondOrder() {
    QFETCH(QString, lost);
    QFETCH(bool, ended);
    SandboxBackend sandbox;
    auto payer = std::make_unique<Payer>(sandbox);
    const qsizetype before = payer->allOrders().size();
    payer->open(2);
    QTRY_COMPARE(payer->stage(), "ready");
    sandbox.change({{"answers", change("save", {{"drop", lost}})}});
    payer->view.click("create-payment-qr");
    QTRY_COMPARE(payer->stage(), "failure");
    sandbox.change({{"answers", Json::object()}});
    if (ended) {
      payer = std::make_unique<Payer>(sandbox);
      payer->open(2);
      QTRY_COMPARE(payer->stage(), "ready");
      payer->view.click("create-payment-qr");
    } else {
      payer->view.click("payment-retry");
    }
    QTRY_COMPARE(payer->stage(), "qr");
    QCOMPARE(payer->allOrders().size(), before + 1);
  }

  void paysAnUnpaidOrderUnlessItCostsMore_data() {
    QTest::addColumn<int>("price");
    QTest::addColumn<int>("made");
    QTest::newRow("as much as then") << 1500 << 0;
    QTest::newRow("cheaper now") << 1400 << 1;
  }
  void paysAnUnpaidOrderUnlessItCostsMore() {
    QFETCH(int, price);
    QFETCH(int, made);
    SandboxBackend sandbox;
    sandbox.change({{"plans", {{"1", {{"month_price", price}}}}}});
    Payer payer(sandbox);
    const qsizetype before = payer.allOrders().size();
    payer.open(1);
    QTRY_COMPARE(payer.stage(), "ready");
    payer.view.click("create-payment-qr");
    QTRY_COMPARE(payer.stage(), "qr");
    QCOMPARE(payer.allOrders().size(), before + made);
  }

  void showsNewTermsFirst() {
    SandboxBackend sandbox;
    Payer payer(sandbox);
    const qsizetype before = payer.allOrders().size();
    payer.open(2);
    QTRY_COMPARE(payer.stage(), "ready");
    sandbox.change({{"plans", {{"2", {{"month_price", 4000}}}}}});
    payer.view.click("create-payment-qr");
    QTRY_COMPARE(payer.view.textOf("create-payment-qr"), "Confirm");
    QCOMPARE(payer.allOrders().size(), before);
    payer.view.click("create-payment-qr");
    QTRY_COMPARE(payer.stage(), "qr");
    QCOMPARE(payer.allOrders().first().totalAmount, 4000);
  }

  void paysNoSumThatHeDidntSee() {
    SandboxBackend sandbox;
    Payer payer(sandbox);
    const qsizetype before = payer.allOrders().size();
    payer.open(2);
    QTRY_COMPARE(payer.stage(), "ready");
    const auto detail = [](const char *sum) {
      return Json{{"status", 200}, {"body", {{"data", withSum({{"trade_no", "T"}}, "total_amount", sum)}}}};
    };
    Json answers = Json::array();
    for (const char *sum : unreadableSums) answers.push_back(detail(sum));
    answers.push_back(detail("4000"));
    sandbox.change({{"answers", change("detail", answers)}});
    payer.view.click("create-payment-qr");
    for (qsizetype i = 0; i < unreadableSums.size(); ++i) {
      QTRY_COMPARE(payer.stage(), "failure");
      payer.view.click("payment-retry");
    }
    QTRY_COMPARE(payer.stage(), "ready");
    QCOMPARE(payer.view.textOf("create-payment-qr"), "Confirm");
    payer.view.click("create-payment-qr");
    QTRY_COMPARE(payer.stage(), "qr");
    QCOMPARE(payer.allOrders().size(), before + 1);
  }

  void aFreePlanNeedsNoCode() {
    SandboxBackend sandbox;
    sandbox.change({{"answers", change("getPaymentMethod", {{"status", 200}, {"body", {{"data", Json::array()}}}})}});
    Payer payer(sandbox);
    payer.open(3);
    QTRY_COMPARE(payer.view.textOf("create-payment-qr"), "Activate now");
    payer.view.click("create-payment-qr");
    QTRY_COMPARE(payer.stage(), "success");
  }

  void aPaymentThatNobodySawIsToldUntilItWasRead_data() {
    QTest::addColumn<bool>("isBuying");
    QTest::newRow("after what he does now") << false;
    QTest::newRow("before he buys more") << true;
  }
  void aPaymentThatNobodySawIsToldUntilItWasRead() {
    QFETCH(bool, isBuying);
    SandboxBackend sandbox;
    const Json purse{{"classic@tarsil.test", {{"balance", 1000}}}};
    sandbox.change({{"payAfter", nullptr}, {"accounts", purse}});
    Payer payer(sandbox);
    payer.Buyer::open();
    for (const char *action : {"review", "confirm"}) {
      QTRY_COMPARE(payer.offered(), action);
      payer.checkout->act();
    }
    QTRY_COMPARE(payer.checkout->stage(), "payment");
    payer.close();

    QStringList titles;
    connect(&payer.dialogs, &Dialogs::requested, &payer.dialogs,
            [&](const ViewRequest *request) { titles << request->properties()["title"].toString(); });
    if (isBuying) {
      payer.open(2);
      QTRY_COMPARE(payer.stage(), "ready");
    } else {
      detach(payer.dialogs.tell("Who asks?", "Something else"));
    }
    titles.clear();
    sandbox.change({{"payAfter", 0}, {"accounts", purse}});
    payer.state.offlineModeProvider.set(true);
    payer.state.offlineModeProvider.set(false);
    QTRY_COMPARE(payer.state.accountSubscriptionProvider.read()->planId, std::optional<qint64>(2));
    if (!isBuying) {
      QCOMPARE(titles, QStringList());
      payer.view.click("dialog-confirm");
    }
    QTRY_COMPARE(titles, QStringList("Payment successful"));
    payer.view.click("dialog-confirm");
    QTRY_VERIFY(payer.view.item("dialog-confirm") == nullptr);
  }

  void closesWithTheAccount() {
    SandboxBackend sandbox;
    Payer payer(sandbox);
    payer.open(2);
    QTRY_COMPARE(payer.stage(), "ready");
    resultOf(payer.session.logout());
    QVERIFY(!resultOf(payer.result.join()));
  }

  void readsMethods() {
    const Json reply{
        {"data",
         {{{"id", "7"}, {"name", " Alipay "}, {"handling_fee_percent", "1.5"}},
          {{"id", 3.9}, {"name", "Credit card"}, {"payment", "StripeCheckout"}, {"handling_fee_fixed", 250}},
          {{"id", 4}, {"name", "  "}},
          {{"name", "no id"}},
          "no object"}}};
    const QList<XboardPaymentMethod> methods = parsePaymentMethods(reply);
    QCOMPARE(methods.size(), 2);
    QCOMPARE(methods[0], (XboardPaymentMethod{.id = 7, .name = "Alipay", .handlingFeePercent = 1.5}));
    QCOMPARE(methods[1].id, 3);
    QCOMPARE(paymentMethodIcon(methods[1]), "credit_card");
    MessageCatalog texts("en");
    QCoreApplication::installTranslator(&texts);
    QCOMPARE(paymentMethodFeeLabel(methods[1]), "Handling fee: ¥2.50");
    QCOMPARE(paymentMethodFeeLabel({.handlingFeeFixed = 100, .handlingFeePercent = 0.5}), "Handling fee: 0.50% + ¥1");
    QCOMPARE(paymentMethodFeeLabel({}), "No handling fee");
  }

  void findsTheCode() {
    QCOMPARE(checkoutQrText(" code "), "code");
    QCOMPARE(checkoutQrText({{"qrcode", ""}, {"url", "https://pay.invalid/1"}}), "https://pay.invalid/1");
    QCOMPARE(checkoutQrText({{"qr_code", " "}}), "");
  }
};
QTEST_MAIN(PlanPaymentTest)
#include "plan_payment_test.moc"
