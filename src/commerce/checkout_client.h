#pragma once

#include "checkout_quote.h"
#include "failures.h"
#include "waiting.h"

struct SignedInSession;
class XboardApiClient;

// A quote, and when it was made by the backend's clock: computers' own clocks may be wrong by more than its life.
struct CheckoutOffer {
  CheckoutQuote quote;
  std::optional<qint64> madeAt;  // Unix seconds
};

// The checkout was refused, or could not be asked.
class AppCheckoutException : public Failure {
 public:
  // One of the client's own codes or one of the server's.
  explicit AppCheckoutException(const QString &code, const QString &message = {});

  QString serverMessage;          // for the user; empty if the server didn't tell
  std::optional<int> httpStatus;  // none without an answer
  bool uncertain = false;         // it may have taken effect
  // What the server told with its refusal: the present price, or the order that is still unpaid.
  std::optional<CheckoutOffer> offer;
  QString tradeNo;
  std::optional<int> orderStatus;
};

struct CheckoutChoice {
  qint64 planId = 0;
  QString period;
  QString coupon;  // empty for none
  bool useBalance = true;
  std::optional<qint64> paymentId;
};

struct CheckoutConfirmation {
  QString tradeNo;
  int orderStatus = 0;
  CheckoutQuote quote;
};

struct CheckoutPayment {
  int orderStatus = 0;
  QString payload;  // to pay with
  std::optional<PaymentRequestState> state;
};

// Speaks with the backend's checkout. Its failures are AppCheckoutExceptions.
//
// Confirmation and payment move money: each is sent once, to one host, and nothing ends them early. The same key gets
// the same answer and makes nothing new.
class AppCheckoutClient {
 public:
  explicit AppCheckoutClient(XboardApiClient &api) : m_api(api) {}

  QCoro::Task<CheckoutOffer> quote(SignedInSession session, CheckoutChoice choice, Wanted stillWanted);
  QCoro::Task<CheckoutConfirmation> confirm(SignedInSession session, QString quoteId, QString key);
  QCoro::Task<CheckoutPayment> startPayment(SignedInSession session, QString tradeNo, QString key);
  QCoro::Task<CheckoutPayment> status(SignedInSession session, QString tradeNo);

  // 122 random bits as a UUID.
  static QString newIdempotencyKey();

 private:
  XboardApiClient &m_api;
};
