#pragma once

#include "orders.h"
#include "payment_methods.h"
#include "shared_task.h"

class AppController;
struct Plan;

// What the backend wants for an order.
struct CheckoutOrderResult {
  bool isPaid = false;  // there was nothing to pay
  QString qrText;       // to pay with
};

// Orders and pays plans on the account API's own way. The requests throw XboardAuthException, or whatever kept them
// from being sent.
class PlanPaymentRequests : public QObject {
  Q_OBJECT
 public:
  using Session = OrderRequests::Session;

  PlanPaymentRequests(AppController &app, XboardApiClient &api, OrderRequests &orders);

  QCoro::Task<QList<XboardPaymentMethod>> loadPaymentMethods(Session session, bool force = false);

  // The order's number. One like it that still waits for its payment is taken, so that a lost answer makes no second
  // one; but none that costs more than the plan does now.
  QCoro::Task<QString> createOrder(Session session, Plan plan, QString period);

  QCoro::Task<CheckoutOrderResult> checkoutOrder(Session session, qint64 method, QString tradeNo);

 private:
  QCoro::Task<QList<XboardPaymentMethod>> fetchPaymentMethods(Session session, Wanted stillWanted);

  XboardApiClient &m_api;
  OrderRequests &m_orders;
  SharedTask<QList<XboardPaymentMethod>> m_methods{{.freshFor = std::chrono::seconds(60)}};
  Existence m_exists;
};

// What an answer wants to be paid with; empty if it doesn't tell.
QString checkoutQrText(const Json &data);
