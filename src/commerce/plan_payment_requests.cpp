#include "plan_payment_requests.h"

#include "account_api.h"
#include "api_replies.h"
#include "app_controller.h"
#include "checkout_quote.h"
#include "failures.h"
#include "plan.h"

using namespace std::chrono_literals;

PlanPaymentRequests::PlanPaymentRequests(AppController &app, XboardApiClient &api, OrderRequests &orders)
    : m_api(api), m_orders(orders) {
  connect(&app, &AppController::accountEnding, this, [this] { m_methods.reset(); });
}

QCoro::Task<QList<XboardPaymentMethod>> PlanPaymentRequests::loadPaymentMethods(Session session, bool force) {
  return m_methods.run([this, session](Wanted wanted) { return fetchPaymentMethods(session, wanted); }, {}, force);
}

QCoro::Task<QList<XboardPaymentMethod>> PlanPaymentRequests::fetchPaymentMethods(Session session, Wanted stillWanted) {
  const HttpRequest request = authorizedRequest(*session, "/api/v1/user/order/getPaymentMethod");
  const HttpResponse answer = co_await m_api.send(request, {.retry = readOnly, .stillWanted = stillWanted});
  co_return parsePaymentMethods(co_await readApiObject(answer, qtTrId("支付方式接口"), qtTrId("支付方式暂时不可用")));
}

QCoro::Task<QString> PlanPaymentRequests::createOrder(Session session, Plan plan, QString period) {
  const QList<XboardOrder> orders = co_await whileWanted(m_exists, m_orders.fetchOrders(session));
  for (const XboardOrder &order : orders)
    if (order.isPending() && order.planName == plan.name && order.totalAmount &&
        *order.totalAmount <= plan.prices.value(period) &&
        normalizeCheckoutPeriod(order.period) == normalizeCheckoutPeriod(period))
      co_return QString(order.tradeNo);

  const HttpRequest request = withForm(authorizedRequest(*session, "/api/v1/user/order/save"),
                                       {{"plan_id", QString::number(plan.id)}, {"period", period}});
  const HttpResponse answer = co_await whileWanted(m_exists, m_api.send(request));
  const Json reply = co_await readApiObject(answer, qtTrId("创建订单接口"), qtTrId("订单创建失败，请稍后重试"));
  const QString tradeNo = readLooseText(reply.value("data", Json()));
  if (tradeNo.isEmpty())
    throw XboardAuthException(XboardAuthFailure::invalidResponse, qtTrId("创建订单接口未返回订单号"));
  co_return QString(tradeNo);
}

QCoro::Task<CheckoutOrderResult> PlanPaymentRequests::checkoutOrder(Session session, qint64 method, QString tradeNo) {
  HttpRequest request = withForm(authorizedRequest(*session, "/api/v1/user/order/checkout"),
                                 {{"trade_no", tradeNo}, {"method", QString::number(method)}});
  request.limits.receive = 20s;  // a payment service may need its time
  const HttpResponse answer = co_await m_api.send(request);
  const Json reply = co_await readApiObject(answer, qtTrId("订单结算接口"), qtTrId("订单结算失败，请稍后重试"));
  const auto type = readJsonIntLenient(reply.value("type", Json()));
  if (!type) throw XboardAuthException(XboardAuthFailure::invalidResponse, qtTrId("订单结算接口未返回支付类型"));
  if (*type == -1) co_return {.isPaid = true};
  const QString qrText = checkoutQrText(reply.value("data", Json()));
  if (qrText.isEmpty())
    throw XboardAuthException(XboardAuthFailure::invalidResponse, qtTrId("订单结算接口未返回支付二维码"));
  co_return {.qrText = qrText};
}

QString checkoutQrText(const Json &data) {
  if (data.is_string()) return readLooseText(data);
  if (data.is_object())
    for (const char *key : {"qrcode", "qr_code", "url", "pay_url", "payment_url"})
      if (const QString text = readLooseText(data.value(key, Json())); !text.isEmpty()) return text;
  return {};
}
