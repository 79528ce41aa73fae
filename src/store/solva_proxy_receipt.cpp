#include "solva_proxy_receipt.h"

#include <QUrl>
#include <QUuid>

#include "account_keys.h"
#include "proxy_ip_catalog.h"
#include "solva_product.h"
#include "solva_stored_order.h"

PlainFields SolvaProxyIntent::fields() {
  using Intent = SolvaProxyIntent;
  static const auto list =
      plainFields(Field{"requestJson", &Intent::requestJson}.required().secret(),
                  Field{"quotedCents", &Intent::quotedCents}.required(),
                  Field{"createdAt", &Intent::createdAt}.required(), Field{"displayLabels", &Intent::displayLabels});
  return list;
}
bool SolvaProxyIntent::operator==(const SolvaProxyIntent &) const = default;

static Json orderRequest(const SolvaProxyWish &wish, const QString &checkoutId) {
  const Json package = wish.request.value("packageId", Json());
  Json request = wish.request;
  // Pieces, not money.
  request["payAmount"] = package.is_null() ? wish.request.value("quantity", 1) : readProxyInt(package, 1, 10000);
  request["payEmail"] = wish.email;
  request["payType"] = wish.payType;
  request["buyDetail"] = "IP 服务";
  request["payRemark"] = wish.remark;
  request["payUrl"] = wish.payUrl;
  request["checkoutId"] = checkoutId;
  request["autoExtend"] = {{"isEnabled", false}, {"traffic", nullptr}};
  return request;
}

SolvaProxyIntent newSolvaProxyIntent(const SolvaProxyWish &wish) {
  SolvaProxyWish sent = wish;
  sent.email = wish.email.trimmed().toLower();
  sent.remark = wish.remark.simplified();
  const Json request = orderRequest(sent, QUuid::createUuid().toString(QUuid::WithoutBraces));
  const SolvaProxyIntent intent{.requestJson = QString::fromUtf8(dumpJson(request)),
                                .quotedCents = wish.quotedCents,
                                .createdAt = QDateTime::currentDateTimeUtc(),
                                .displayLabels = wish.displayLabels};
  checkSolvaIntent(intent);
  return intent;
}

void checkSolvaIntent(const SolvaProxyIntent &intent) {
  requireSolva(intent.requestJson.size() <= 16384 && intent.quotedCents > 0 && intent.quotedCents <= highestSolvaTotal,
               "Invalid proxy intent");
  const Json request = readProxyObject(intent.request());
  const auto member = [&](const char *key) { return request.value(key, Json()); };
  const SolvaProxyWish wish{.request = canonicalProxyRequest(request),
                            .email = readProxyText(member("payEmail"), 254),
                            .payType = readProxyInt(member("payType"), 0, 6),
                            .remark = readProxyText(member("payRemark"), 500, true),
                            .payUrl = readProxyText(member("payUrl"))};
  const QString checkoutId = readProxyText(member("checkoutId"), 36);
  const QUrl web(wish.payUrl);
  requireSolva(isSolvaEmail(wish.email, 0) && wish.email == wish.email.toLower() &&
                   checkoutId == QUuid(checkoutId).toString(QUuid::WithoutBraces),
               "Invalid proxy buyer identity");
  requireSolva(web.scheme() == "https" && !web.host().isEmpty() && web.userInfo().isEmpty() &&
                   sameJson(request, orderRequest(wish, checkoutId)),
               "Invalid proxy intent");
}

QString SolvaProxyIntent::orderNumber() const {
  const Json sent = request();
  const QStringList identity{jsonToText(sent["payEmail"]), "PROXY_CASH", jsonToText(sent["checkoutId"])};
  return "PROXY" + sha256Hex(identity.join(u'\n')).first(32);
}

bool SolvaProxyIntent::sameSelection(const SolvaProxyIntent &other) const {
  const auto selection = [](const SolvaProxyIntent &intent) {
    Json request = intent.request();
    request.erase("checkoutId");
    return request;
  };
  return sameJson(selection(*this), selection(other));
}

SolvaPaymentInfo readSolvaProxyPayment(const Json &data, const QString &orderNo) {
  SolvaPaymentInfo payment{.orderNo = readProxyText(data.value("payOrder", Json()))};
  checkSolvaOrderNumber(payment.orderNo, orderNo);
  for (const char *key : {"qrcode", "payurl", "urlscheme"}) {
    const Json link = data.value(key, Json());
    if (link.is_null() || link == "") continue;
    const QString text = checkSolvaPaymentLink(readProxyText(link, 8192), SolvaProxyIntent::paymentSchemes);
    requireSolva(!text.contains(u'#'), "Unsafe proxy payment payload");
    if (payment.qrPayload.isEmpty()) payment.qrPayload = text;
  }
  const Json amount = data.value("payAmount", Json());
  if (!amount.is_null()) payment.amountText = formatSolvaAmount(readProxyCents(amount));
  payment.closed = data.value("orderClosed", Json()) == true;
  payment.paid = !payment.closed && data.value("paid", Json()) == true;
  return payment;
}

SolvaOrderStatus readSolvaProxyStatus(const Json &data, const QString &orderNo) {
  const auto member = [&](const char *key) { return data.value(key, Json()); };
  const Json state = member("orderState"), delivery = member("deliveryState");
  requireSolva(state == -1 || state == 0 || state == 1, "Invalid proxy order state");
  SolvaOrderStatus status{.orderNo = orderNo, .paid = state == 1, .closed = state == -1};
  if (!delivery.is_null()) status.deliveryState = readProxyText(delivery, 128);
  status.delivered = status.paid && status.deliveryState == "DELIVERED";
  status.needsReview = member("needsReview") == true || member("reviewRequired") == true ||
                       member("paymentCreditedToWallet") == true || member("paymentState") == "REFUNDED_TO_WALLET" ||
                       status.deliveryState == "PURCHASE_UNKNOWN" || status.deliveryState == "MANUAL_REVIEW";
  return status;
}

QString solvaStatusLabel(const SolvaProxyReceipt &receipt) {
  switch (receipt.state()) {
    case SolvaOrderState::underReview:
      return qtTrId("solvaProxyDeliveryReview");
    case SolvaOrderState::closed:
      return qtTrId("solvaClosed");
    case SolvaOrderState::fulfilled:
      return qtTrId("solvaDelivered");
    case SolvaOrderState::paid:
      return qtTrId("solvaWaitingDelivery");
    case SolvaOrderState::uncertain:
      return qtTrId("solvaProxyUnknown");
    case SolvaOrderState::unpaid:
      return qtTrId(receipt.requestAttempted ? "solvaAwaitingPayment" : "solvaReviewOrder");
  }
  return {};
}
