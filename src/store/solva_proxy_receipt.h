#pragma once

#include "solva_order.h"

// What the buyer of an IP service agrees to.
struct SolvaProxyWish {
  Json request;  // of ProxyIpCatalog
  qint64 quotedCents = 0;
  QString email;
  int payType = 0;  // the code of the way to pay
  QString remark;
  QString payUrl;  // the store's web site
  // His choices in words: "service", "plan", "region", "city", "isp", "package"
  OrderedMap<QString, QString> displayLabels = {};
};

// With the same request the store makes no second order.
struct SolvaProxyIntent {
  QString requestJson;  // sent as it stands here
  qint64 quotedCents = 0;
  QDateTime createdAt;
  OrderedMap<QString, QString> displayLabels;

  static PlainFields fields();
  bool operator==(const SolvaProxyIntent &) const;

  Json request() const { return parseJson(requestJson.toUtf8()); }
  // Known before the store answers, which computes the same one.
  QString orderNumber() const;
  // The same purchase, whenever it was chosen.
  bool sameSelection(const SolvaProxyIntent &other) const;
  bool isDeliveredIn(const QString &deliveryState) const { return deliveryState == "DELIVERED"; }

  static constexpr auto paymentSchemes = "weixin|alipays?|wxp|wxpay";
};
// Throw FormatError, as for an e-mail that is none.
SolvaProxyIntent newSolvaProxyIntent(const SolvaProxyWish &wish);
void checkSolvaIntent(const SolvaProxyIntent &intent);

// An order for an IP service.
using SolvaProxyReceipt = SolvaOrder<SolvaProxyIntent>;
QString solvaStatusLabel(const SolvaProxyReceipt &receipt);

// Throw FormatError, also for an answer about another order.
SolvaPaymentInfo readSolvaProxyPayment(const Json &data, const QString &orderNo);
SolvaOrderStatus readSolvaProxyStatus(const Json &data, const QString &orderNo);
