#include <QTest>

#include "../foundation/spoilt_sums.h"
#include "checkout_client.h"
#include "checkout_view.h"

// What a quote must be, and what the checkout shows of it.
class CheckoutViewTest : public QObject {
  Q_OBJECT

  // Adds up: 100 yuan with a coupon of 10, 40 from the wallet, 51 outside.
  static Json quote(const Json &changes = Json::object(), const Json &amounts = Json::object()) {
    const Json method{
        {"id", 7}, {"name", "Alipay"}, {"payment", "A"}, {"handling_fee_fixed", 0}, {"handling_fee_percent", "2.5"}};
    Json json{{"quote_id", "Q"},
              {"expires_at", 1'800'000'000},
              {"plan_id", 2},
              {"plan_name", " Pro "},
              {"period", "yearly"},
              {"currency", "CNY"},
              {"use_balance", true},
              {"coupon_code", "SAVE10"},
              {"can_confirm", true},
              {"amounts",
               {{"original_amount", 10000},
                {"member_discount_amount", 0},
                {"coupon_discount_amount", 1000},
                {"discount_amount", 1000},
                {"surplus_amount", 0},
                {"surplus_refund_amount", 0},
                {"order_amount", 9000},
                {"wallet_balance", 4000},
                {"balance_amount", 4000},
                {"external_amount", 5000},
                {"handling_amount", 100},
                {"payable_amount", 5100}}},
              {"payment_method", method},
              {"payment_methods", Json::array({method})}};
    json.update(changes);
    json["amounts"].update(amounts);
    return json;
  }
  static CheckoutQuote walletQuote() {
    return readCheckoutQuote(quote({{"currency", "USD"}}, {{"wallet_balance", 9000},
                                                           {"balance_amount", 9000},
                                                           {"external_amount", 0},
                                                           {"handling_amount", 0},
                                                           {"payable_amount", 0}}));
  }
  static CheckoutView ready() { return {.quote = readCheckoutQuote(quote()), .mayAct = true, .isRestored = true}; }

 private slots:
  void refusesWhatDoesntAddUp_data() {
    QTest::addColumn<QString>("json");
    QTest::addColumn<QString>("fault");
    const auto add = [](const char *name, const Json &json, const char *fault) {
      QTest::newRow(name) << QString(dumpJson(json)) << fault;
    };
    const Json none = Json::object();
    add("a good one", quote(), "");
    add("its longest name", quote({{"plan_name", std::string(4096, 'x')}}), "");
    add("a longer name", quote({{"plan_name", std::string(4097, 'x')}}), "Invalid checkout text: plan_name");
    add("a blank name", quote({{"plan_name", "   "}}), "Invalid checkout text: plan_name");
    add("a fraction", quote(none, {{"order_amount", 9000.0}}), "Invalid integer: order_amount");
    add("less than nothing", quote(none, {{"order_amount", -1}}), "Invalid integer: order_amount");
    add("more than is exact", quote(none, {{"order_amount", 9'007'199'254'740'992}}), "Invalid integer: order_amount");
    add("a cent too much", quote(none, {{"payable_amount", 5101}}), "Inconsistent checkout amount breakdown");
    add("wallet though not wanted", quote({{"use_balance", false}}), "Invalid checkout selection");
    add("no way to pay", quote({{"payment_method", nullptr}}), "Invalid checkout selection");
    add("already over", quote({{"expires_at", 0}}), "Invalid checkout expiration");
    add("a text as plan", quote({{"plan_id", "2"}}), "Invalid integer: plan_id");
  }
  void refusesWhatDoesntAddUp() {
    QFETCH(const QString, json);
    QFETCH(const QString, fault);
    QString found;
    try {
      const CheckoutQuote read = readCheckoutQuote(parseJson(json.toUtf8()));
      QCOMPARE(readCheckoutQuote(Json(read)), read);  // as an intent keeps it
    } catch (const FormatError &failure) {
      found = failure.what();
    }
    QCOMPARE(found, fault);
  }

  void eachSumCounts() {
    // None is zero, or one that is missing could pass for it.
    const Json amounts{{"original_amount", 12000}, {"member_discount_amount", 500}, {"coupon_discount_amount", 500},
                       {"discount_amount", 1000},  {"surplus_amount", 2000},        {"surplus_refund_amount", 300}};
    const Json good = quote(Json::object(), amounts);
    QCOMPARE(readCheckoutQuote(good).amounts.payable, 5100);
    for (const auto &[key, value] : good["amounts"].items())
      for (const char *sum : wrongPrices) {
        // Nobody pays with what he gets back.
        if (sum == QByteArray("0") && key == "surplus_refund_amount") continue;
        Json spoilt = good;
        spoilt["amounts"] = withSum(good["amounts"], key.c_str(), sum);
        QVERIFY_THROWS_EXCEPTION(FormatError, readCheckoutQuote(spoilt));
      }
  }

  void offersTheNextStep() {
    using Does = CheckoutAction::Does;
    const auto offered = [](CheckoutView view, auto change) {
      change(view);
      const CheckoutAction action = checkoutAction(view);
      return std::pair(action.does, action.enabled);
    };
    const auto in = [](CheckoutStage stage) { return [=](CheckoutView &view) { view.stage = stage; }; };
    const auto on = [](auto... member) { return [=](CheckoutView &view) { ((view.*member = true), ...); }; };
    QCOMPARE(offered(ready(), in(CheckoutStage::edit)), std::pair(Does::review, true));
    QCOMPARE(offered(ready(), in(CheckoutStage::review)), std::pair(Does::confirm, true));
    QCOMPARE(offered(ready(), in(CheckoutStage::payment)), std::pair(Does::status, true));
    QCOMPARE(offered(ready(), in(CheckoutStage::success)), std::pair(Does::close, true));
    QCOMPARE(offered(ready(), on(&CheckoutView::isCouponOpen)), std::pair(Does::review, false));
    QCOMPARE(offered(ready(), on(&CheckoutView::isQuoteOver)), std::pair(Does::refreshQuote, true));
    QCOMPARE(offered(ready(), on(&CheckoutView::isBusy)), std::pair(Does::wait, false));
    QCOMPARE(offered(ready(), on(&CheckoutView::isRestoreFailed)), std::pair(Does::restore, true));
    QCOMPARE(offered(ready(), [](CheckoutView &view) { view.isSameAccount = false; }), std::pair(Does::nothing, true));
    QCOMPARE(offered(ready(), [](CheckoutView &view) { view.mayAct = false; }), std::pair(Does::review, false));
  }

  void sumsAreExact() {
    QCOMPARE(formatCheckoutAmount(12345, "CNY"), "¥123.45");
    QCOMPARE(formatCheckoutAmount(5, "JPY"), "JPY 0.05");
    QCOMPARE(formatCheckoutAmount(9'007'199'254'740'991, "EUR"), "€90071992547409.91");
    const auto sums = [](const CheckoutQuote &quote) {
      QStringList list;
      for (const CheckoutRow &row : checkoutBreakdown(quote)) list += row.value;
      return list.join(' ');
    };
    QCOMPARE(sums(readCheckoutQuote(quote())), "¥100.00 −¥10.00 ¥90.00 −¥40.00 ¥1.00 ¥51.00");
    QCOMPARE(sums(walletQuote()), "$100.00 −$10.00 $90.00 −$90.00 $0.00 ");  // and the remark
  }

  void speaksOfARemainderOnlyIfThereIsOne() {
    CheckoutView view = ready();
    QVERIFY(checkoutHint(view).contains("Charge"));
    view.quote = walletQuote();
    QVERIFY(checkoutHint(view).contains("PaysAll"));
  }

  void aPeriodHasTwoNames() {
    QCOMPARE(checkoutPeriodLabel("yearly"), checkoutPeriodLabel("year_price"));
    CheckoutQuote other = readCheckoutQuote(quote({{"period", "year_price"}, {"quote_id", "other"}}));
    QVERIFY(isSameOffer(readCheckoutQuote(quote()), other));
    other.amounts.order += 1;
    QVERIFY(!isSameOffer(readCheckoutQuote(quote()), other));
  }

  void findsWhatToPayWith() {
    QCOMPARE(extractPaymentPayload({{"url", " "}, {"pay_url", " https://pay "}}), "https://pay");
    QCOMPARE(extractPaymentPayload({{"link", "https://pay"}}), QString());
    QCOMPARE(extractPaymentPayload(" code "), "code");
  }
};
QTEST_GUILESS_MAIN(CheckoutViewTest)
#include "checkout_view_test.moc"
