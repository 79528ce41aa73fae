#pragma once

#include <QList>

#include "json.h"

// A way to pay for an order. What it costs is reckoned by the backend, and only told here.
struct XboardPaymentMethod {
  qint64 id = 0;
  QString name;
  QString payment;              // the backend's channel
  qint64 handlingFeeFixed = 0;  // cents
  double handlingFeePercent = 0;
  bool operator==(const XboardPaymentMethod &) const = default;
};

// "Handling fee: 2.50% + ¥1"
QString paymentMethodFeeLabel(const XboardPaymentMethod &method);
QString paymentMethodIcon(const XboardPaymentMethod &method);

// The methods in the answer to a list of them. Throws XboardAuthException if it has none.
QList<XboardPaymentMethod> parsePaymentMethods(const Json &reply);
