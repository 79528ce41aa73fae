#include "solva_stored_order.h"

#include <QRegularExpression>

#include "account_keys.h"
#include "crypto.h"
#include "solva_product.h"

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

bool SolvaCheckoutIntent::isDeliveredIn(const QString &deliveryState) const {
  return (productType == solvaMembership && deliveryState == "EMBY_ACCOUNT_READY") ||
         (productType == solvaSimCard && deliveryState == "DELIVERED");
}

bool isSolvaEmail(const QString &text, int productType) {
  // So that a blank of any script is one.
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[^\\s<>@]+@[^\\s<>@]+\\.[^\\s<>@]+"),
                                       QRegularExpression::UseUnicodePropertiesOption);
  const bool isPlain = std::ranges::all_of(text, [](QChar letter) { return letter > u' ' && letter <= u'~'; });
  return text.size() <= 254 && form.match(text).hasMatch() && (isPlain || productType != solvaMembership);
}

bool isTypedSolvaEmail(const QString &text, int productType) {
  return isSolvaEmail(text, productType) && text.back().isLetterOrNumber();
}

bool isSolvaAddress(const QString &text) { return text == text.trimmed() && text.size() >= 10 && text.size() <= 1000; }

void checkSolvaIntent(const SolvaCheckoutIntent &intent) {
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
  checkSolvaOrderNumber(readSolvaText(data, "payOrder", 64), orderNo);
  const QString currency = readSolvaText(data, "currency", 16);
  requireSolva(currency.isEmpty() || currency == "CNY", "Unsupported Solva currency");
  SolvaPaymentInfo payment{.orderNo = orderNo, .deliveryState = readSolvaText(data, "deliveryState", 64)};
  const Json price = data.value("payPrice", Json());
  if (!price.is_null()) payment.amountText = formatSolvaAmount(readSolvaCents(price, highestSolvaTotal));
  for (const char *key : {"qrcode", "payurl", "urlscheme"})
    if (payment.qrPayload.isEmpty()) payment.qrPayload = readSolvaText(data, key, 8192);
  if (!payment.qrPayload.isEmpty()) checkSolvaPaymentLink(payment.qrPayload, SolvaCheckoutIntent::paymentSchemes);
  payment.paid = readSolvaFlag(data, "paid") || data.value("status", Json()) == "paid";
  payment.closed = isClosedBy(data, payment.deliveryState);
  payment.needsReview = needsReview(data, payment.deliveryState);
  payment.message = messageIn(data, otherMessage);
  requireSolva(!payment.paid || !payment.closed, "Conflicting Solva payment state");
  requireSolva(payment.paid || payment.closed || payment.amountText != "0.00", "Invalid Solva amount range");
  return payment;
}

SolvaOrderStatus readSolvaStatus(const Json &data, const QString &orderNo) {
  for (const char *key : {"orderNo", "payOrder"})
    if (!data.value(key, Json()).is_null()) checkSolvaOrderNumber(readSolvaText(data, key, 64), orderNo);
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
