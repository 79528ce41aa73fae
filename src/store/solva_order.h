#pragma once

#include "record.h"
#include "solva_fields.h"

inline constexpr qint64 highestSolvaTotal = 9'999'999'999;  // in cents

// What the store answered when an order was made.
struct SolvaPaymentInfo {
  QString orderNo;
  QString amountText;  // "12.50", or empty
  QString currency = "CNY";
  QString qrPayload;
  bool paid = false;
  bool closed = false;
  bool needsReview = false;
  QString deliveryState;
  QString message;

  static PlainFields fields();
  bool operator==(const SolvaPaymentInfo &) const;
};

// What the store said when it was asked about an order.
struct SolvaOrderStatus {
  QString orderNo;
  bool paid = false;
  bool closed = false;
  bool delivered = false;
  bool manualDelivery = false;
  bool needsReview = false;
  QString deliveryState;
  QString message;

  static PlainFields fields();
  bool operator==(const SolvaOrderStatus &) const;
};

enum class SolvaOrderState { unpaid, uncertain, paid, fulfilled, closed, underReview };

// A purchase as it is kept on this computer. The intent says what is bought, and numbers the order before the store
// knows of it.
template <class Intent>
struct SolvaOrder {
  int version = 1;
  Intent intent;
  std::optional<SolvaPaymentInfo> payment = {};
  std::optional<SolvaOrderStatus> status = {};
  bool requestAttempted = false;  // the store may know of it
  bool paymentConfirmed = false;  // its answer was complete

  static PlainFields fields() {
    using Order = SolvaOrder;
    static const auto list =
        plainFields(Field{"version", &Order::version}.required(), Field{"intent", &Order::intent}.required(),
                    Field{"payment", &Order::payment}.noneUnwritten(), Field{"status", &Order::status}.noneUnwritten(),
                    Field{"requestAttempted", &Order::requestAttempted}.required(),
                    Field{"paymentConfirmed", &Order::paymentConfirmed}.required());
    return list;
  }
  bool operator==(const SolvaOrder &) const = default;

  SolvaOrderState state() const {
    if (needsReview()) return SolvaOrderState::underReview;
    if (isClosed()) return SolvaOrderState::closed;
    if (isFulfilled()) return SolvaOrderState::fulfilled;
    if (isPaid()) return SolvaOrderState::paid;
    return requestAttempted && !paymentConfirmed ? SolvaOrderState::uncertain : SolvaOrderState::unpaid;
  }
  bool isClosed() const { return (status && status->closed) || (payment && payment->closed); }
  bool isPaid() const { return !isClosed() && ((status && status->paid) || (paymentConfirmed && payment->paid)); }
  bool isFulfilled() const {
    if (!isPaid()) return false;
    if (status) return status->delivered || intent.isDeliveredIn(status->deliveryState);
    return paymentConfirmed && intent.isDeliveredIn(payment->deliveryState);
  }
  bool needsReview() const { return (status && status->needsReview) || (payment && payment->needsReview); }
  // Nothing more is expected of it.
  bool isOver() const { return !needsReview() && (isClosed() || isFulfilled()); }
  // Whoever buys the same again goes on with this one.
  bool isOpen() const { return requestAttempted && (needsReview() || (!isClosed() && !isPaid())); }
};

// For QML: text, icon, and the colour's name in Theme as `tone`.
QVariantMap describeSolvaState(SolvaOrderState state, const QString &text);
template <class Intent>
QVariantMap describeSolvaState(const SolvaOrder<Intent> &order) {
  // The store has it, but its answer with the payment details was lost.
  if (order.state() == SolvaOrderState::uncertain && order.status)
    return describeSolvaState(SolvaOrderState::unpaid, qtTrId("solvaRetryToPay"));
  return describeSolvaState(order.state(), solvaStatusLabel(order));
}

// Throws FormatError unless the link is of the web or of one of these schemes, as "weixin|alipays?".
QString checkSolvaPaymentLink(const QString &text, const char *schemes);
// Throw FormatError for an answer that contradicts itself or belongs to another order.
void checkSolvaOrderNumber(const QString &given, const QString &expected);
void checkSolvaPayment(const SolvaPaymentInfo &payment, const QString &orderNumber);
void checkSolvaStatus(const SolvaOrderStatus &status, const QString &orderNumber);

// Throws FormatError for an order that contradicts itself.
template <class Intent>
void checkSolvaOrder(const SolvaOrder<Intent> &order) {
  requireSolva(order.version == 1, "Invalid Solva order record");
  checkSolvaIntent(order.intent);
  const QString number = order.intent.orderNumber();
  if (order.payment) checkSolvaPayment(*order.payment, number);
  if (order.payment && !order.payment->qrPayload.isEmpty())
    checkSolvaPaymentLink(order.payment->qrPayload, Intent::paymentSchemes);
  if (order.status) checkSolvaStatus(*order.status, number);
  const bool isKnown = order.payment || order.status;
  requireSolva((order.payment || !order.paymentConfirmed) && (order.requestAttempted || !isKnown),
               "Invalid Solva saved order");
}
