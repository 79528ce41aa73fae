#include "solva_stored_order.h"

#include <QRegularExpression>
#include <QUrl>

#include "account_keys.h"
#include "crypto.h"
#include "solva_fields.h"
#include "solva_product.h"

constexpr qint64 highestTotal = 9'999'999'999;

PlainFields SolvaCheckoutIntent::fields() {
  using Intent = SolvaCheckoutIntent;
  static const auto list = plainFields(
      Field{"version", &Intent::version}.required(), Field{"checkoutId", &Intent::checkoutId}.required(),
      Field{"productType", &Intent::productType}.required(), Field{"productName", &Intent::productName}.required(),
      Field{"specId", &Intent::specId}.required(), Field{"specName", &Intent::specName}.required(),
      Field{"email", &Intent::email}.required().secret(), Field{"quantity", &Intent::quantity}.required(),
      Field{"unitPriceCents", &Intent::unitPriceCents}.required(), Field{"method", &Intent::method}.required(),
      Field{"remark", &Intent::remark}.secret(), Field{"createdAt", &Intent::createdAt}.required(),
      Field{"shippingAddress", &Intent::shippingAddress}.secret());
  return list;
}
bool SolvaCheckoutIntent::operator==(const SolvaCheckoutIntent &) const = default;

PlainFields SolvaPaymentInfo::fields() {
  using Payment = SolvaPaymentInfo;
  static const auto list = plainFields(
      Field{"orderNo", &Payment::orderNo}.required(), Field{"amountText", &Payment::amountText},
      Field{"currency", &Payment::currency}, Field{"qrPayload", &Payment::qrPayload}.secret(),
      Field{"paid", &Payment::paid}, Field{"closed", &Payment::closed}, Field{"needsReview", &Payment::needsReview},
      Field{"deliveryState", &Payment::deliveryState}, Field{"message", &Payment::message}.secret());
  return list;
}
bool SolvaPaymentInfo::operator==(const SolvaPaymentInfo &) const = default;

PlainFields SolvaOrderStatus::fields() {
  using Status = SolvaOrderStatus;
  static const auto list =
      plainFields(Field{"orderNo", &Status::orderNo}.required(), Field{"paid", &Status::paid},
                  Field{"closed", &Status::closed}, Field{"delivered", &Status::delivered},
                  Field{"manualDelivery", &Status::manualDelivery}, Field{"needsReview", &Status::needsReview},
                  Field{"deliveryState", &Status::deliveryState}, Field{"message", &Status::message}.secret());
  return list;
}
bool SolvaOrderStatus::operator==(const SolvaOrderStatus &) const = default;

PlainFields SolvaStoredOrder::fields() {
  using Order = SolvaStoredOrder;
  static const auto list =
      plainFields(Field{"version", &Order::version}.required(), Field{"intent", &Order::intent}.required(),
                  Field{"payment", &Order::payment}.noneUnwritten(), Field{"status", &Order::status}.noneUnwritten(),
                  Field{"requestAttempted", &Order::requestAttempted}.required(),
                  Field{"paymentConfirmed", &Order::paymentConfirmed}.required());
  return list;
}
bool SolvaStoredOrder::operator==(const SolvaStoredOrder &) const = default;

QString newSolvaCheckoutId() { return QString::fromLatin1(randomBytes(16).toHex()); }

QString SolvaCheckoutIntent::orderNumber() const {
  if (productType != solvaMembership) return "SP" + checkoutId;
  QString groups = checkoutId;
  for (const int place : {20, 16, 12, 8}) groups.insert(place, u'-');
  const QStringList identity{email.trimmed().toLower(), "DESKTOP_EMBY_CASH", groups};
  return "ZH" + sha256Hex(identity.join(u'\n')).first(32);
}

bool SolvaCheckoutIntent::sameSelection(const SolvaCheckoutIntent &other) const {
  const auto selection = [](const SolvaCheckoutIntent &intent) {
    return std::tuple(intent.productType, intent.specId, intent.email.trimmed().toLower(), intent.quantity,
                      intent.method, intent.remark.trimmed(), intent.shippingAddress.trimmed());
  };
  return selection(*this) == selection(other);
}

bool isSolvaEmail(const QString &text, int productType) {
  // So that a blank of any script is one.
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[^\\s<>@]+@[^\\s<>@]+\\.[^\\s<>@]+"),
                                       QRegularExpression::UseUnicodePropertiesOption);
  const bool isPlain = std::ranges::all_of(text, [](QChar letter) { return letter > u' ' && letter <= u'~'; });
  return text.size() <= 254 && form.match(text).hasMatch() && (isPlain || productType != solvaMembership);
}

bool isSolvaAddress(const QString &text) { return text == text.trimmed() && text.size() >= 10 && text.size() <= 1000; }

static void checkIntent(const SolvaCheckoutIntent &intent) {
  static const QRegularExpression idForm(QRegularExpression::anchoredPattern("[a-f0-9]{32}"));
  const auto isName = [](const QString &text) { return !text.trimmed().isEmpty() && text.size() <= 512; };
  const auto isWithin = [](qint64 value, qint64 lowest, qint64 highest) { return value >= lowest && value <= highest; };
  requireSolva(intent.version == 1, "Unsupported Solva order version");
  requireSolva(idForm.match(intent.checkoutId).hasMatch(), "Invalid Solva checkout identity");
  requireSolva(isSolvaProductType(intent.productType), "Unsupported Solva product type");
  checkSolvaId(intent.specId);
  requireSolva(isName(intent.productName) && isName(intent.specName) && intent.remark.size() <= 1000,
               "Invalid Solva text");
  requireSolva(isSolvaEmail(intent.email, intent.productType), "Invalid Solva buyer email");
  requireSolva(isWithin(intent.quantity, 1, 100) && isWithin(intent.unitPriceCents, 1, 99'999'999) &&
                   isWithin(intent.createdAt.toUTC().date().year(), 2000, 2200) && isWithin(intent.method, 0, 6),
               "Invalid Solva order selection");
  const bool isSent = intent.productType == solvaSimCard;
  requireSolva(isSent ? isSolvaAddress(intent.shippingAddress) : intent.shippingAddress.isEmpty(),
               "Invalid Solva shipping address");
}

// Checked by hand, since QUrl takes the code behind "weixin://" for the name of a host.
static QString checkPaymentLink(const QString &text) {
  static const QRegularExpression form(
      QRegularExpression::anchoredPattern("(?:weixin|alipays?|usdt|ethereum|tron):(?!//[^/?#]*@)(?:/{0,2}[^/].*)"));
  const bool isClean = std::ranges::none_of(text, [](QChar letter) { return letter < u' '; });
  const QUrl url(text);
  const bool isWeb = url.scheme() == "https" && url.isValid() && !url.host().isEmpty() && url.userInfo().isEmpty() &&
                     url.port(443) == 443;
  requireSolva(isClean && text == text.trimmed() && text.size() <= 8192 && (isWeb || form.match(text).hasMatch()),
               "Invalid Solva payment URI");
  return text;
}

static void checkOrderNumber(const QString &given, const QString &expected) {
  requireSolva(given == expected, "Unexpected Solva order identity");
}

void checkSolvaOrder(const SolvaStoredOrder &order) {
  requireSolva(order.version == 1, "Invalid Solva order record");
  checkIntent(order.intent);
  const QString number = order.intent.orderNumber();
  if (const auto &payment = order.payment) {
    checkOrderNumber(payment->orderNo, number);
    requireSolva(payment->currency == "CNY", "Unsupported Solva currency");
    if (!payment->amountText.isEmpty()) readSolvaCents(payment->amountText, highestTotal);
    if (!payment->qrPayload.isEmpty()) checkPaymentLink(payment->qrPayload);
    requireSolva(!payment->paid || !payment->closed, "Conflicting stored Solva payment");
  }
  if (const auto &status = order.status) {
    checkOrderNumber(status->orderNo, number);
    requireSolva(!(status->paid && status->closed) && (status->paid || !status->delivered),
                 "Conflicting stored Solva status");
  }
  const bool isKnown = order.payment || order.status;
  requireSolva((order.payment || !order.paymentConfirmed) && (order.requestAttempted || !isKnown),
               "Invalid Solva saved order");
}

static bool isClosedBy(const Json &data, const QString &deliveryState) {
  const Json state = data.value("orderState", Json());
  const QStringList closed{"CLOSED", "CANCELLED", "CANCELLED_PAID_REVIEW"};
  return readSolvaFlag(data, "orderClosed") || state == -1 || state == "-1" || closed.contains(deliveryState);
}

static bool needsReview(const Json &data, const QString &deliveryState) {
  return readSolvaFlag(data, "needsPaymentReview") || deliveryState == "CANCELLED_PAID_REVIEW";
}

static QString messageIn(const Json &data, const QString &other) {
  for (const char *key : {"deliveryMessage", "paymentMessage"})
    if (!data.value(key, Json()).is_null()) return readSolvaText(data, key, 4000);
  return other;
}

SolvaPaymentInfo readSolvaPayment(const Json &data, const QString &orderNo, const QString &otherMessage) {
  checkOrderNumber(readSolvaText(data, "payOrder", 64), orderNo);
  const QString currency = readSolvaText(data, "currency", 16);
  requireSolva(currency.isEmpty() || currency == "CNY", "Unsupported Solva currency");
  SolvaPaymentInfo payment{.orderNo = orderNo, .deliveryState = readSolvaText(data, "deliveryState", 64)};
  const Json price = data.value("payPrice", Json());
  if (!price.is_null()) payment.amountText = formatSolvaYuan(readSolvaCents(price, highestTotal)).sliced(1);
  for (const char *key : {"qrcode", "payurl", "urlscheme"})
    if (payment.qrPayload.isEmpty()) payment.qrPayload = readSolvaText(data, key, 8192);
  if (!payment.qrPayload.isEmpty()) checkPaymentLink(payment.qrPayload);
  payment.paid = readSolvaFlag(data, "paid") || data.value("status", Json()) == "paid";
  payment.closed = isClosedBy(data, payment.deliveryState);
  payment.needsReview = needsReview(data, payment.deliveryState);
  payment.message = messageIn(data, otherMessage);
  requireSolva(!payment.paid || !payment.closed, "Conflicting Solva payment state");
  return payment;
}

SolvaOrderStatus readSolvaStatus(const Json &data, const QString &orderNo) {
  for (const char *key : {"orderNo", "payOrder"})
    if (!data.value(key, Json()).is_null()) checkOrderNumber(readSolvaText(data, key, 64), orderNo);
  const Json state = data.value("orderState", Json());
  const bool isPaid = state == 1 || state == "1";
  requireSolva(isPaid || state == 0 || state == "0" || state == -1 || state == "-1", "Invalid Solva order state");
  SolvaOrderStatus status{.orderNo = orderNo, .deliveryState = readSolvaText(data, "deliveryState", 64)};
  status.closed = isClosedBy(data, status.deliveryState);
  requireSolva(!isPaid || !status.closed, "Conflicting Solva payment state");
  status.paid = isPaid;
  const bool isActivated = orderNo.startsWith("ZH") && status.deliveryState == "EMBY_ACCOUNT_READY";
  status.delivered = isPaid && (status.deliveryState == "DELIVERED" || isActivated);
  status.manualDelivery = readSolvaFlag(data, "needsManualDelivery") || status.deliveryState == "MANUAL_REQUIRED";
  status.needsReview = needsReview(data, status.deliveryState);
  status.message = messageIn(data, {});
  return status;
}

bool SolvaStoredOrder::isPaid() const {
  return !isClosed() && ((status && status->paid) || (paymentConfirmed && payment->paid));
}

bool SolvaStoredOrder::isFulfilled() const {
  if (!isPaid()) return false;
  if (status && status->delivered) return true;
  const QString delivery = status ? status->deliveryState : paymentConfirmed ? payment->deliveryState : QString();
  return (intent.productType == solvaMembership && delivery == "EMBY_ACCOUNT_READY") ||
         (intent.productType == solvaSimCard && delivery == "DELIVERED");
}

SolvaOrderState SolvaStoredOrder::state() const {
  if (needsReview()) return SolvaOrderState::underReview;
  if (isClosed()) return SolvaOrderState::closed;
  if (isFulfilled()) return SolvaOrderState::fulfilled;
  if (isPaid()) return SolvaOrderState::paid;
  return requestAttempted && !paymentConfirmed ? SolvaOrderState::uncertain : SolvaOrderState::unpaid;
}

QString solvaStatusLabel(const SolvaStoredOrder &order) {
  const auto byType = [&](const char *membership, const char *simCard, const char *account) {
    const int type = order.intent.productType;
    return qtTrId(type == solvaMembership ? membership : type == solvaSimCard ? simCard : account);
  };
  switch (order.state()) {
    case SolvaOrderState::underReview:
      return qtTrId("solvaReviewRequired");
    case SolvaOrderState::closed:
      return qtTrId("solvaClosed");
    case SolvaOrderState::fulfilled:
      return byType("solvaEmbyActivated", "solvaPhoneShipped", "solvaDelivered");
    case SolvaOrderState::paid:
      return byType("solvaEmbyWaitingActivation", "solvaPhoneWaitingShipment", "solvaWaitingDelivery");
    case SolvaOrderState::uncertain:
      return qtTrId("solvaUncertainHint");
    case SolvaOrderState::unpaid:
      return qtTrId("solvaAwaitingPayment");
  }
  return {};
}

QVariantMap describeSolvaState(const SolvaStoredOrder &order) {
  const auto look = [&](const char *icon, const char *tone) {
    return QVariantMap{{"text", solvaStatusLabel(order)}, {"icon", icon}, {"tone", tone}};
  };
  switch (order.state()) {
    case SolvaOrderState::unpaid:
      return look("schedule", "waiting");
    case SolvaOrderState::uncertain:
      return look("help_outline", "waiting");
    case SolvaOrderState::underReview:
      return look("manage_search", "information");
    case SolvaOrderState::paid:
      return look("schedule", "information");
    case SolvaOrderState::fulfilled:
      return look("check_circle", "good");
    case SolvaOrderState::closed:
      return look("cancel", "onSurfaceVariant");
  }
  return {};
}

const SolvaStoredOrder *findReusableSolvaOrder(const QList<SolvaStoredOrder> &orders,
                                               const SolvaCheckoutIntent &intent) {
  const auto found = std::ranges::find_if(orders, [&](const SolvaStoredOrder &order) {
    return order.intent.checkoutId != intent.checkoutId && order.isOpen() && order.intent.sameSelection(intent);
  });
  return found == orders.end() ? nullptr : &*found;
}

bool continuesSolvaOrder(const SolvaStoredOrder &next, const SolvaStoredOrder &stored) {
  const bool isDelivered = stored.status && stored.status->delivered;
  const bool hasAmount = stored.payment && !stored.payment->amountText.isEmpty();
  return next.intent == stored.intent && (next.requestAttempted || !stored.requestAttempted) &&
         (next.paymentConfirmed || !stored.paymentConfirmed) &&
         (next.isPaid() || next.isClosed() || !stored.isPaid()) && (next.isClosed() || !stored.isClosed()) &&
         (!isDelivered || (next.status && next.status->delivered)) && (next.payment || !stored.payment) &&
         (next.status || !stored.status) && (!hasAmount || next.payment->amountText == stored.payment->amountText);
}
