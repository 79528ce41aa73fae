#pragma once

#include "record.h"

// A binding price for one plan and period. All sums are whole cents.

struct CheckoutAmounts {
  qint64 original = 0;  // before discounts
  qint64 memberDiscount = 0;
  qint64 couponDiscount = 0;
  qint64 discount = 0;       // both
  qint64 surplus = 0;        // what is left of the present plan
  qint64 surplusRefund = 0;  // goes to the wallet once the new plan is active
  qint64 order = 0;
  qint64 walletBalance = 0;
  qint64 balance = 0;   // of the order, from the wallet
  qint64 external = 0;  // of the order, paid outside
  qint64 handling = 0;
  qint64 payable = 0;  // outside, with its fee
  static PlainFields fields();
  bool operator==(const CheckoutAmounts &) const;
};

struct CheckoutPaymentMethod {
  qint64 id = 0;
  QString name;
  QString payment;  // its kind
  qint64 handlingFeeFixed = 0;
  double handlingFeePercent = 0;
  static PlainFields fields();
  bool operator==(const CheckoutPaymentMethod &) const;
};

struct CheckoutQuote {
  QString quoteId;
  qint64 expiresAt = 0;  // Unix seconds, by the backend's clock
  qint64 planId = 0;
  QString planName;
  QString period;  // the key of a price or its word
  QString currency;
  bool useBalance = false;
  std::optional<QString> couponCode;
  bool canConfirm = false;
  CheckoutAmounts amounts;
  std::optional<CheckoutPaymentMethod> paymentMethod;
  QList<CheckoutPaymentMethod> paymentMethods;
  static PlainFields fields();
  bool operator==(const CheckoutQuote &) const;
};

// Throws FormatError for a quote that is malformed or doesn't add up.
CheckoutQuote readCheckoutQuote(const Json &json);

// The same purchase for the same money, whatever id and end the quotes have.
bool isSameOffer(const CheckoutQuote &one, const CheckoutQuote &other);

// Backends name a period by its price's key in one answer and by a word in the next.
QString normalizeCheckoutPeriod(const QString &period);
QString checkoutPeriodKey(const QString &period);

// What has become of the payment outside. While it's in flight or unknown, nobody can say whether it was asked for.
enum class PaymentRequestState { notRequested, inFlight, unknown, ready, none };
bool isPaymentStateUncertain(std::optional<PaymentRequestState> state);

enum class CheckoutOrderState { open, settled, cancelled };
CheckoutOrderState checkoutOrderState(int status);

// The members of checkout replies. All throw FormatError.
qint64 readCheckoutInteger(const Json &object, const char *key);  // from 0 to 2^53 - 1
QString readCheckoutText(const Json &object, const char *key);    // not blank
bool readCheckoutBoolean(const Json &object, const char *key);
const Json &readCheckoutObject(const Json &value);
int readOrderStatus(const Json &object);
std::optional<PaymentRequestState> readPaymentRequestState(const Json &object);

// What the user pays with, an address or the content of a code; empty if there is none.
QString extractPaymentPayload(const Json &value);
