#pragma once

#include "deployment.h"
#include "solva_customer_session.h"
#include "solva_sms_receipt.h"
#include "solva_transport.h"

// A number that was ordered, as the store tells it.
struct SolvaSmsOrder {
  QString orderNo;
  QString productName;
  qint64 totalCents = 0;
  bool paid = false;
  QString number;        // empty until it is there
  QString smsCode;       // empty until it is there
  QString refundStatus;  // "NONE" if there is no refund
  QString message;
  bool canCancel = false;

  bool operator==(const SolvaSmsOrder &) const = default;
};

struct SolvaSmsOrderPage {
  QList<SolvaSmsOrder> orders;
  qint64 total = 0;  // on all pages
};
inline constexpr int solvaSmsOrdersOnPage = 20;

enum class SolvaSmsOrderState { open, paid, closed };

struct SolvaSmsPayment {
  SolvaSmsReceipt receipt;  // with what the store added to it
  QString link;             // empty if it is paid already
};

// A code is on its way to the customer.
struct SolvaSmsChallenge {
  QString challenge;
  std::chrono::seconds retryAfter = {};
};

// The partner's numbers, each for one verification code, and the customer's login with him. Its failures are
// SolvaStoreExceptions.
class SolvaSmsApi {
 public:
  SolvaSmsApi(HttpClient &http, const Deployment::Store &store);

  QCoro::Task<QList<SolvaSmsApplication>> fetchApplications();
  QCoro::Task<QList<SolvaSmsCountryPrice>> fetchCountryPrices(QString applicationId);

  // An e-mail or a code of the wrong form is an invalidInput, a code that the store refuses an `api`.
  QCoro::Task<SolvaSmsChallenge> sendCode(QString email);
  QCoro::Task<SolvaCustomerSession> verifyCode(QString email, QString challenge, QString code);
  QCoro::Task<> logOut(SolvaCustomerSession session);

  // The same receipt gets the same number, however often it is sent.
  QCoro::Task<SolvaSmsPayment> createOrder(SolvaSmsReceipt receipt, SolvaCustomerSession session);
  QCoro::Task<SolvaSmsOrderState> queryOrderState(QString orderNo);

  QCoro::Task<SolvaSmsOrderPage> fetchCustomerOrders(SolvaCustomerSession session, int page);  // from 1
  // The order as it is now, with the code if it has come.
  QCoro::Task<SolvaSmsOrder> syncOrder(SolvaCustomerSession session, QString orderNo);
  QCoro::Task<SolvaSmsOrder> cancelOrder(SolvaCustomerSession session, QString orderNo);

 private:
  QCoro::Task<SolvaSmsOrder> askOrder(QString path, SolvaCustomerSession session, QString orderNo);

  SolvaTransport m_transport;
  const QString m_web;
};
