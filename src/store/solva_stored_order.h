#pragma once

#include "solva_order.h"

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
  bool isDeliveredIn(const QString &deliveryState) const;

  static constexpr auto paymentSchemes = "weixin|alipays?|usdt|ethereum|tron";
};
void checkSolvaIntent(const SolvaCheckoutIntent &intent);  // throws FormatError

QString newSolvaCheckoutId();
// What the store takes for an e-mail.
bool isSolvaEmail(const QString &text, int productType);
// One that is typed: what was paid for would go nowhere with a comma that was copied along.
bool isTypedSolvaEmail(const QString &text, int productType);
bool isSolvaAddress(const QString &text);

// An order for an account, a membership or a SIM card.
using SolvaStoredOrder = SolvaOrder<SolvaCheckoutIntent>;
QString solvaStatusLabel(const SolvaStoredOrder &order);

// Throw FormatError, also for an answer about another order.
SolvaPaymentInfo readSolvaPayment(const Json &data, const QString &orderNo, const QString &otherMessage);
SolvaOrderStatus readSolvaStatus(const Json &data, const QString &orderNo);
