#include "checkout_quote.h"

#include <array>
#include <cmath>

namespace {

constexpr qint64 largestInteger = (1LL << 53) - 1;
constexpr qint64 latestEnd = 8'640'000'000'000;

constexpr std::pair<const char *, const char *> periodWords[] = {
    {"month_price", "monthly"},   {"quarter_price", "quarterly"},   {"half_year_price", "half_yearly"},
    {"year_price", "yearly"},     {"two_year_price", "two_yearly"}, {"three_year_price", "three_yearly"},
    {"onetime_price", "onetime"}, {"reset_price", "reset_traffic"},
};

constexpr std::pair<const char *, PaymentRequestState> paymentStates[] = {
    {"not_requested", PaymentRequestState::notRequested},
    {"in_flight", PaymentRequestState::inFlight},
    {"unknown", PaymentRequestState::unknown},
    {"ready", PaymentRequestState::ready},
    {"none", PaymentRequestState::none},
};

void require(bool holds, const QString &message) {
  if (!holds) throw FormatError(message);
}

void checkAmounts(const CheckoutAmounts &amounts) {
  const bool addsUp = amounts.memberDiscount + amounts.couponDiscount == amounts.discount &&
                      amounts.original >= amounts.discount + amounts.surplus &&
                      amounts.order == amounts.original - amounts.discount - amounts.surplus &&
                      amounts.walletBalance >= amounts.balance && amounts.order >= amounts.balance &&
                      amounts.external == amounts.order - amounts.balance &&
                      amounts.external + amounts.handling == amounts.payable &&
                      (amounts.external > 0 || amounts.handling == 0);
  require(addsUp, "Inconsistent checkout amount breakdown");
}

CheckoutAmounts readAmounts(const Json &json) {
  for (const PlainField &amount : CheckoutAmounts::fields()) readCheckoutInteger(json, amount.jsonKey);
  const auto amounts = fromJson<CheckoutAmounts>(json);
  checkAmounts(amounts);
  return amounts;
}

double readPercent(const Json &value) {
  bool isNumber = value.is_number();
  double percent = isNumber ? value.get<double>() : 0;
  if (value.is_string()) percent = jsonToText(value).trimmed().toDouble(&isNumber);
  require(isNumber && std::isfinite(percent) && percent >= 0 && percent <= 100, "Invalid checkout fee percentage");
  return percent;
}

CheckoutPaymentMethod readMethod(const Json &value) {
  const Json &json = readCheckoutObject(value);
  CheckoutPaymentMethod method;
  method.handlingFeeFixed = readCheckoutInteger(json, "handling_fee_fixed");
  method.handlingFeePercent = readPercent(memberOf(json, "handling_fee_percent"));
  method.id = readCheckoutInteger(json, "id");
  require(method.id != 0, "Invalid checkout payment method");
  method.name = readCheckoutText(json, "name");
  method.payment = readCheckoutText(json, "payment");
  return method;
}

void checkSelection(const CheckoutQuote &quote) {
  QList<qint64> ids;
  for (const CheckoutPaymentMethod &method : quote.paymentMethods) {
    require(!ids.contains(method.id), "Invalid checkout selection");
    ids.append(method.id);
  }
  require((quote.useBalance || quote.amounts.balance == 0) &&
              (!quote.canConfirm || quote.amounts.external == 0 || quote.paymentMethod) &&
              (!quote.paymentMethod || ids.contains(quote.paymentMethod->id)),
          "Invalid checkout selection");
}

}  // namespace

PlainFields CheckoutAmounts::fields() {
  static const auto list =
      plainFields(Field{"original", &CheckoutAmounts::original}.key("original_amount"),
                  Field{"memberDiscount", &CheckoutAmounts::memberDiscount}.key("member_discount_amount"),
                  Field{"couponDiscount", &CheckoutAmounts::couponDiscount}.key("coupon_discount_amount"),
                  Field{"discount", &CheckoutAmounts::discount}.key("discount_amount"),
                  Field{"surplus", &CheckoutAmounts::surplus}.key("surplus_amount"),
                  Field{"surplusRefund", &CheckoutAmounts::surplusRefund}.key("surplus_refund_amount"),
                  Field{"order", &CheckoutAmounts::order}.key("order_amount"),
                  Field{"walletBalance", &CheckoutAmounts::walletBalance}.key("wallet_balance"),
                  Field{"balance", &CheckoutAmounts::balance}.key("balance_amount"),
                  Field{"external", &CheckoutAmounts::external}.key("external_amount"),
                  Field{"handling", &CheckoutAmounts::handling}.key("handling_amount"),
                  Field{"payable", &CheckoutAmounts::payable}.key("payable_amount"));
  return list;
}
bool CheckoutAmounts::operator==(const CheckoutAmounts &) const = default;

PlainFields CheckoutPaymentMethod::fields() {
  static const auto list =
      plainFields(Field{"id", &CheckoutPaymentMethod::id}, Field{"name", &CheckoutPaymentMethod::name},
                  Field{"payment", &CheckoutPaymentMethod::payment},
                  Field{"handlingFeeFixed", &CheckoutPaymentMethod::handlingFeeFixed}.key("handling_fee_fixed"),
                  Field{"handlingFeePercent", &CheckoutPaymentMethod::handlingFeePercent}.key("handling_fee_percent"));
  return list;
}
bool CheckoutPaymentMethod::operator==(const CheckoutPaymentMethod &) const = default;

PlainFields CheckoutQuote::fields() {
  static const auto list = plainFields(
      Field{"quoteId", &CheckoutQuote::quoteId}.key("quote_id"),
      Field{"expiresAt", &CheckoutQuote::expiresAt}.key("expires_at"),
      Field{"planId", &CheckoutQuote::planId}.key("plan_id"),
      Field{"planName", &CheckoutQuote::planName}.key("plan_name"), Field{"period", &CheckoutQuote::period},
      Field{"currency", &CheckoutQuote::currency}, Field{"useBalance", &CheckoutQuote::useBalance}.key("use_balance"),
      Field{"couponCode", &CheckoutQuote::couponCode}.key("coupon_code"),
      Field{"canConfirm", &CheckoutQuote::canConfirm}.key("can_confirm"), Field{"amounts", &CheckoutQuote::amounts},
      Field{"paymentMethod", &CheckoutQuote::paymentMethod}.key("payment_method"),
      Field{"paymentMethods", &CheckoutQuote::paymentMethods}.key("payment_methods"));
  return list;
}
bool CheckoutQuote::operator==(const CheckoutQuote &) const = default;

CheckoutQuote readCheckoutQuote(const Json &value) {
  const Json &json = readCheckoutObject(value);
  CheckoutQuote quote;
  quote.amounts = readAmounts(readCheckoutObject(memberOf(json, "amounts")));
  const Json &methods = memberOf(json, "payment_methods");
  require(methods.is_array(), "Missing checkout payment methods");
  for (const Json &method : methods) quote.paymentMethods.append(readMethod(method));
  if (const Json &method = memberOf(json, "payment_method"); !method.is_null())
    quote.paymentMethod = readMethod(method);
  quote.useBalance = readCheckoutBoolean(json, "use_balance");
  quote.canConfirm = readCheckoutBoolean(json, "can_confirm");
  quote.planId = readCheckoutInteger(json, "plan_id");
  require(quote.planId != 0, "Invalid checkout selection");
  checkSelection(quote);
  quote.expiresAt = readCheckoutInteger(json, "expires_at");
  require(quote.expiresAt >= 1 && quote.expiresAt <= latestEnd, "Invalid checkout expiration");
  quote.quoteId = readCheckoutText(json, "quote_id");
  quote.planName = readCheckoutText(json, "plan_name");
  quote.period = readCheckoutText(json, "period");
  quote.currency = readCheckoutText(json, "currency");
  if (!memberOf(json, "coupon_code").is_null()) quote.couponCode = readCheckoutText(json, "coupon_code");
  return quote;
}

bool isSameOffer(const CheckoutQuote &one, const CheckoutQuote &other) {
  const auto methodOf = [](const CheckoutQuote &quote) { return quote.paymentMethod ? quote.paymentMethod->id : 0; };
  return one.planId == other.planId && normalizeCheckoutPeriod(one.period) == normalizeCheckoutPeriod(other.period) &&
         one.couponCode == other.couponCode && one.useBalance == other.useBalance && methodOf(one) == methodOf(other) &&
         one.currency == other.currency && one.amounts == other.amounts;
}

QString normalizeCheckoutPeriod(const QString &period) {
  for (const auto &[key, word] : periodWords)
    if (period == QLatin1String(key)) return word;
  return period;
}

QString checkoutPeriodKey(const QString &period) {
  for (const auto &[key, word] : periodWords)
    if (period == QLatin1String(word)) return key;
  return period;
}

bool isPaymentStateUncertain(std::optional<PaymentRequestState> state) {
  return state == PaymentRequestState::unknown || state == PaymentRequestState::inFlight;
}

CheckoutOrderState checkoutOrderState(int status) {
  if (status == 2) return CheckoutOrderState::cancelled;
  return status == 1 || status == 3 || status == 4 ? CheckoutOrderState::settled : CheckoutOrderState::open;
}

qint64 readCheckoutInteger(const Json &object, const char *key) {
  const Json &value = memberOf(object, key);
  const bool fits = value.is_number_integer() &&
                    (value.is_number_unsigned() ? value.get<quint64>() <= largestInteger : value.get<qint64>() >= 0);
  require(fits, QStringLiteral("Invalid integer: ") + key);
  return value.get<qint64>();
}

QString readCheckoutText(const Json &object, const char *key) {
  const Json &value = memberOf(object, key);
  const QString text = value.is_string() ? jsonToText(value) : QString();
  require(!text.trimmed().isEmpty() && text.size() <= 4096, QStringLiteral("Invalid checkout text: ") + key);
  return text;
}

bool readCheckoutBoolean(const Json &object, const char *key) {
  const Json &value = memberOf(object, key);
  require(value.is_boolean(), QStringLiteral("Invalid checkout boolean: ") + key);
  return value.get<bool>();
}

const Json &readCheckoutObject(const Json &value) {
  require(value.is_object(), "Expected checkout object");
  return value;
}

int readOrderStatus(const Json &object) {
  const qint64 status = readCheckoutInteger(object, "status");
  require(status <= 4, "Invalid order status");
  return int(status);
}

std::optional<PaymentRequestState> readPaymentRequestState(const Json &object) {
  const Json &value = memberOf(object, "payment_status");
  if (value.is_null()) return {};
  for (const auto &[name, state] : paymentStates)
    if (value == name) return state;
  throw FormatError("Invalid payment request state");
}

QString extractPaymentPayload(const Json &value) {
  if (value.is_string()) return jsonToText(value).trimmed();
  if (!value.is_object()) return {};
  for (const char *key : {"qrcode", "qr_code", "url", "pay_url", "payment_url"}) {
    const Json &member = memberOf(value, key);
    const QString text = member.is_string() ? jsonToText(member).trimmed() : QString();
    if (!text.isEmpty()) return text;
  }
  return {};
}
