#include "checkout_view.h"

#include "checkout_client.h"
#include "failure_as.h"
#include "plan.h"
#include "preference_failure.h"

namespace {

using Does = CheckoutAction::Does;

QString amountText(const CheckoutQuote &quote, qint64 cents) { return formatCheckoutAmount(cents, quote.currency); }

CheckoutAction orderAction(const CheckoutView &view) {
  const auto confirm = [&](const QString &text) { return CheckoutAction{Does::confirm, text, view.isFree()}; };
  if (!view.intent) {
    const CheckoutAmounts &amounts = view.quote->amounts;
    if (amounts.order == 0) return confirm(qtTrId("appCheckoutConfirmFree"));
    if (amounts.payable != 0)
      return confirm(qtTrId("appCheckoutConfirmExternal").arg(amountText(*view.quote, amounts.payable)));
    return confirm(qtTrId("appCheckoutConfirmBalance").arg(amountText(*view.quote, amounts.balance)));
  }
  if (!view.intent->tradeNo) return confirm(qtTrId("retry"));
  const bool mayPay = !view.intent->paymentAttempted || view.mayRequestPayment || !view.payload.isEmpty();
  return confirm(mayPay ? qtTrId("appCheckoutContinuePayment") : qtTrId("appCheckoutCheckStatus"));
}

}  // namespace

bool CheckoutView::isQuoteUsable() const {
  return isRestored && quote && quote->canConfirm && !isQuoteOver && !isCouponOpen && !isQuoting;
}

CheckoutAction checkoutAction(const CheckoutView &view) {
  if (!view.isSameAccount) return {};
  if (view.stage == CheckoutStage::success) return {Does::close, qtTrId("closeAction")};
  if (view.stage == CheckoutStage::payment) return {Does::status, qtTrId("iHavePaid"), view.mayAct && !view.isChecking};
  if (view.isRestoreFailed) return {Does::restore, qtTrId("retry"), view.mayAct};
  if (!view.isRestored || view.isQuoting || view.isBusy) return {Does::wait, qtTrId("loading"), false};
  if (view.isCouponOpen && !view.intent) return {Does::review, qtTrId("appCheckoutReview"), false};
  if (!view.intent && !view.isQuoteUsable()) return {Does::refreshQuote, qtTrId("retry"), view.mayAct};
  if (view.stage == CheckoutStage::edit) return {Does::review, qtTrId("appCheckoutReview"), view.isFree()};
  return orderAction(view);
}

QString formatCheckoutAmount(qint64 cents, const QString &currency) {
  const QString sign = currency == "CNY"   ? qtTrId("¥")
                       : currency == "USD" ? "$"
                       : currency == "EUR" ? "€"
                                           : currency + ' ';
  return sign + QStringLiteral("%1.%2").arg(cents / 100).arg(cents % 100, 2, 10, QLatin1Char('0'));
}

QString checkoutPeriodLabel(const QString &period) {
  const QString key = checkoutPeriodKey(period);
  return planPeriodKeys().contains(key) ? planPeriodLabel(key) : qtTrId("orderPeriod");
}

PlainFields CheckoutRow::fields() {
  static const auto list = plainFields(Field{"label", &CheckoutRow::label}, Field{"value", &CheckoutRow::value},
                                       Field{"ruled", &CheckoutRow::ruled}, Field{"strong", &CheckoutRow::strong},
                                       Field{"total", &CheckoutRow::total});
  return list;
}
bool CheckoutRow::operator==(const CheckoutRow &) const = default;

QList<CheckoutRow> checkoutBreakdown(const CheckoutQuote &quote, bool isPaid) {
  const CheckoutAmounts &amounts = quote.amounts;
  const auto sum = [&](const char *label, qint64 cents) {
    return CheckoutRow{.label = qtTrId(label), .value = amountText(quote, cents)};
  };
  const auto deduction = [&](const char *label, qint64 cents) {
    CheckoutRow row = sum(label, cents);
    if (cents > 0) row.value.prepend(u'−');
    return row;
  };
  QList<CheckoutRow> rows{sum("appCheckoutOriginalAmount", amounts.original)};
  if (amounts.memberDiscount > 0) rows += deduction("appCheckoutMemberDiscount", amounts.memberDiscount);
  if (amounts.couponDiscount > 0) rows += deduction("appCheckoutCouponDiscount", amounts.couponDiscount);
  if (amounts.surplus > 0) rows += deduction("appCheckoutSurplusAmount", amounts.surplus);
  rows += sum("appCheckoutOrderAmount", amounts.order);
  rows.last().ruled = rows.last().strong = true;
  rows += deduction("appCheckoutBalanceAmount", amounts.balance);
  rows += sum("handlingFee", amounts.handling);
  if (amounts.external == 0) {
    rows += CheckoutRow{.label = qtTrId("appCheckoutNoExternalPayment"), .ruled = true};
  } else {
    rows += sum(isPaid ? "appCheckoutPaidExternally" : "appCheckoutExternalAmount", amounts.payable);
    rows.last().ruled = rows.last().strong = rows.last().total = true;
  }
  if (amounts.surplusRefund > 0) {
    rows += sum("appCheckoutSurplusRefund", amounts.surplusRefund);
    rows.last().ruled = true;
    rows += CheckoutRow{.label = qtTrId("appCheckoutRefundHint")};
  }
  return rows;
}

QString checkoutHint(const CheckoutView &view) {
  if (view.intent) return qtTrId(view.intent->tradeNo ? "appCheckoutConfirmedHint" : "appCheckoutConfirmationUnknown");
  if (!view.quote || view.quote->amounts.balance == 0) return {};
  const bool paysAll = view.quote->amounts.external == 0;
  return qtTrId(paysAll ? "appCheckoutWalletPaysAllHint" : "appCheckoutWalletChargeHint")
      .arg(amountText(*view.quote, view.quote->amounts.balance));
}

QString checkoutFailureText(const std::exception_ptr &failure, const std::optional<CheckoutIntent> &intent) {
  const auto *checkout = failureAs<AppCheckoutException>(failure);
  if (!checkout) return qtTrId(isDiskFull(failure) ? "diskFull" : "appCheckoutStorageFailed");
  if (checkout->code() == "API_UNAVAILABLE") return qtTrId("appCheckoutUnavailable");
  if (checkout->code() == "QUOTE_EXPIRED") return qtTrId("appCheckoutQuoteExpired");
  if (checkout->code() == "QUOTE_CHANGED") return qtTrId("appCheckoutAmountChanged");
  if (checkout->code() == "PAYMENT_UNCERTAIN" || checkout->code() == "PAYMENT_IN_PROGRESS")
    return qtTrId("appCheckoutPaymentUncertain");
  if (!checkout->uncertain && !checkout->serverMessage.isEmpty()) return checkout->serverMessage;
  if (!intent) return qtTrId("appCheckoutQuoteFailed");
  return qtTrId(intent->paymentAttempted ? "appCheckoutPaymentUncertain" : "appCheckoutConfirmationUnknown");
}
