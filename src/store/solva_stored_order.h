#pragma once

#include "record.h"

// What the buyer chose. With the same id the store makes no second order.
struct SolvaCheckoutIntent {
  int version = 1;
  QString checkoutId;  // 32 hexadecimal digits
  int productType = 0;
  QString productName;
  QString specId;
  QString specName;
  QString email;
  int quantity = 1;
  qint64 unitPriceCents = 0;
  int method = 0;  // the code of the way to pay
  QString remark;
  QDateTime createdAt;
  QString shippingAddress;  // of SIM cards alone

  static PlainFields fields();
  bool operator==(const SolvaCheckoutIntent &) const;

  // Known before the store answers, which computes the same one.
  QString orderNumber() const;
  qint64 totalCents() const { return quantity * unitPriceCents; }
  // The same purchase, whenever it was chosen.
  bool sameSelection(const SolvaCheckoutIntent &other) const;
};

QString newSolvaCheckoutId();
// What the store takes for an e-mail.
bool isSolvaEmail(const QString &text, int productType);
bool isSolvaAddress(const QString &text);

// What the store answered when the order was made.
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

// What the store said when it was asked about the order.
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

// Throw FormatError, also for an answer about another order.
SolvaPaymentInfo readSolvaPayment(const Json &data, const QString &orderNo, const QString &otherMessage);
SolvaOrderStatus readSolvaStatus(const Json &data, const QString &orderNo);

enum class SolvaOrderState { unpaid, uncertain, paid, fulfilled, closed, underReview };

// A purchase as it is kept on this computer.
struct SolvaStoredOrder {
  int version = 1;
  SolvaCheckoutIntent intent;
  std::optional<SolvaPaymentInfo> payment = {};
  std::optional<SolvaOrderStatus> status = {};
  bool requestAttempted = false;  // the store may know of it
  bool paymentConfirmed = false;  // its answer was complete

  static PlainFields fields();
  bool operator==(const SolvaStoredOrder &) const;

  SolvaOrderState state() const;
  bool isClosed() const { return (status && status->closed) || (payment && payment->closed); }
  bool isPaid() const;
  bool isFulfilled() const;
  bool needsReview() const { return (status && status->needsReview) || (payment && payment->needsReview); }
  // Nothing more is expected of it.
  bool isOver() const { return !needsReview() && (isClosed() || isFulfilled()); }
  // Whoever buys the same again goes on with this one.
  bool isOpen() const { return requestAttempted && (needsReview() || (!isClosed() && !isPaid())); }
};

QString solvaStatusLabel(const SolvaStoredOrder &order);
// For QML: text, icon, and the colour's name in Theme as `tone`.
QVariantMap describeSolvaState(const SolvaStoredOrder &order);

// Throws FormatError for an order that contradicts itself.
void checkSolvaOrder(const SolvaStoredOrder &order);
// An open order for the same purchase, if there is one.
const SolvaStoredOrder *findReusableSolvaOrder(const QList<SolvaStoredOrder> &orders,
                                               const SolvaCheckoutIntent &intent);
// Whether the next one knows all that the stored one does.
bool continuesSolvaOrder(const SolvaStoredOrder &next, const SolvaStoredOrder &stored);
