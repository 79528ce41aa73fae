#include "orders.h"

#include "account_api.h"
#include "api_replies.h"
#include "failures.h"
#include "plan.h"

PlainFields XboardOrder::fields() {
  static const auto list =
      plainFields(Field{"tradeNo", &XboardOrder::tradeNo}, Field{"period", &XboardOrder::period},
                  Field{"totalAmount", &XboardOrder::totalAmount}, Field{"status", &XboardOrder::status},
                  Field{"createdAt", &XboardOrder::createdAt}, Field{"planName", &XboardOrder::planName},
                  Field{"paymentName", &XboardOrder::paymentName}, Field{"paidAt", &XboardOrder::paidAt});
  return list;
}

bool XboardOrder::operator==(const XboardOrder &) const = default;

static XboardAuthException invalid(const QString &text) { return {XboardAuthFailure::invalidResponse, text}; }

static std::optional<QString> nameIn(const Json &object) {
  const QString name = object.is_object() ? readLooseText(object.value("name", Json())) : QString();
  return name.isEmpty() ? std::nullopt : std::optional(name);
}

static std::optional<qint64> readSum(const Json &value) {
  const auto cents = readJsonIntLenient(value);
  return cents >= 0 ? cents : std::nullopt;
}

static std::optional<XboardOrder> readOrder(const Json &order) {
  if (!order.is_object()) return {};
  const auto member = [&](const char *key) { return order.value(key, Json()); };
  const QString tradeNo = readLooseText(member("trade_no"));
  if (tradeNo.isEmpty()) return {};
  return XboardOrder{.tradeNo = tradeNo,
                     .period = readLooseText(member("period")),
                     .totalAmount = readSum(member("total_amount")),
                     .status = readJsonIntLenient(member("status")).value_or(0),
                     .createdAt = parseEpochSeconds(member("created_at")).value_or(0),
                     .planName = nameIn(member("plan")),
                     .paymentName = nameIn(member("payment")),
                     .paidAt = parseEpochSeconds(member("paid_at"))};
}

QList<XboardOrder> parseOrderList(const Json &reply) {
  Json data = reply.value("data", Json());
  if (data.is_object()) data = Json(data.value("data", Json()));  // one page of a longer list
  if (!data.is_array()) throw invalid(qtTrId("订单列表接口响应缺少 data 数组"));
  QList<XboardOrder> orders;
  for (const Json &entry : data)
    if (auto order = readOrder(entry)) orders << *order;
  std::ranges::sort(orders, std::greater(),
                    [](const XboardOrder &order) { return std::pair(order.createdAt, order.tradeNo); });
  return orders;
}

QCoro::Task<QList<XboardOrder>> OrderRequests::fetchOrders(Session session, Wanted stillWanted) {
  const HttpRequest request = authorizedRequest(*session, "/api/v1/user/order/fetch");
  const HttpResponse answer = co_await m_api.send(request, {.retry = readOnly, .stillWanted = stillWanted});
  co_return parseOrderList(co_await readApiObject(answer, qtTrId("订单列表接口"), qtTrId("订单列表暂时不可用")));
}

static QString withNumber(const char *path, const QString &tradeNo) {
  return path + QString("?trade_no=") + QString::fromLatin1(QUrl::toPercentEncoding(tradeNo));
}

QCoro::Task<XboardOrder> OrderRequests::fetchOrderDetail(Session session, QString tradeNo) {
  const HttpRequest request = authorizedRequest(*session, withNumber("/api/v1/user/order/detail", tradeNo));
  const HttpResponse answer = co_await m_api.send(request, {.retry = readOnly});
  const Json reply = co_await readApiObject(answer, qtTrId("订单详情接口"), qtTrId("订单详情暂时不可用"));
  const Json data = reply.value("data", Json());
  if (!data.is_object()) throw invalid(qtTrId("订单详情接口响应缺少 data 字段"));
  const auto order = readOrder(data);
  if (!order) throw invalid(qtTrId("订单详情接口返回的数据不完整"));
  co_return XboardOrder(*order);
}

QCoro::Task<> OrderRequests::cancelOrder(Session session, QString tradeNo) {
  const HttpRequest request =
      withForm(authorizedRequest(*session, "/api/v1/user/order/cancel"), {{"trade_no", tradeNo}});
  const HttpResponse answer = co_await m_api.send(request);
  co_await readApiObject(answer, qtTrId("取消订单接口"), qtTrId("订单取消失败，请稍后重试"));
}

QCoro::Task<qint64> OrderRequests::checkOrderStatus(Session session, QString tradeNo, Wanted stillWanted) {
  const HttpRequest request = authorizedRequest(*session, withNumber("/api/v1/user/order/check", tradeNo));
  const HttpResponse answer =
      co_await m_api.send(request, {.retry = readOnly, .stillWanted = stillWanted, .acceptsSuccessWhenUnwanted = true});
  const Json reply = co_await readApiObject(answer, qtTrId("订单状态接口"), qtTrId("订单状态检查失败"));
  const auto status = readJsonIntLenient(reply.value("data", Json()));
  if (!status) throw invalid(qtTrId("订单状态接口未返回有效状态"));
  co_return *status;
}

QString orderStatusLabel(qint64 status) {
  switch (status) {
    case 0:
      return qtTrId("orderStatusPending");
    case 1:
      return qtTrId("orderStatusProcessing");
    case 2:
      return qtTrId("orderStatusCancelled");
    case 3:
      return qtTrId("orderStatusCompleted");
    default:
      return qtTrId("orderStatusUnknown");
  }
}

QString formatOrderAmount(qint64 cents) { return (cents < 0 ? "-" : "") + qtTrId("¥") + formatSum(std::abs(cents)); }

QString formatOrderTime(qint64 seconds) { return QDateTime::fromSecsSinceEpoch(seconds).toString("yyyy/MM/dd HH:mm"); }
