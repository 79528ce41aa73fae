#include "solva_proxy_api.h"

#include "worker.h"

namespace {

// Some answers come packed in a text, or twice.
Json unwrapProxyData(Json data) {
  if (data.is_string()) data = parseJson(jsonToText(data).toUtf8());
  const auto inner = readProxyObject(data).find("data");
  return inner != data.end() && inner->is_string() ? unwrapProxyData(Json(*inner)) : data;
}

QString queryText(const Json &value) {
  return value.is_string() ? jsonToText(value) : QString::fromUtf8(dumpJson(value));
}

}  // namespace

SolvaProxyApi::SolvaProxyApi(HttpClient &http, const Deployment::Store &store)
    : m_transport(http, store.api, mannerOfGoods([](const Json &code) { return code == 0; })) {}

QCoro::Task<Json> SolvaProxyApi::fetch(QString path, QUrlQuery query) {
  const SolvaAnswer answer = co_await m_transport.send(path, query);
  co_return answer.expectData();
}

QCoro::Task<QList<SolvaProxyService>> SolvaProxyApi::fetchServices() {
  const Json data = co_await fetch("/airOpen/getProxyService", {});
  co_return readSolvaAnswer([&] { return readSolvaProxyServices(unwrapProxyData(data)); });
}

QCoro::Task<ProxyIpCatalog> SolvaProxyApi::fetchServiceOptions(QString serviceId, QString planId) {
  QUrlQuery query{{"serviceId", serviceId}};
  if (!planId.isEmpty()) query.addQueryItem("planId", planId);
  Json data = co_await fetch("/airOpen/getProxyServiceOptions", query);
  // Thousands of cities take longer than a frame.
  co_return co_await onWorker([serviceId, data = std::move(data)] {
    return readSolvaAnswer([&] { return ProxyIpCatalog(serviceId, unwrapProxyData(data)); });
  });
}

QCoro::Task<qint64> SolvaProxyApi::fetchFinalPrice(Json request) {
  QUrlQuery query;
  for (const auto &[key, value] : request.items())
    if (key != "period") query.addQueryItem(QString::fromStdString(key), queryText(value));
  if (request.contains("period")) {
    query.addQueryItem("period", queryText(request["period"]["value"]));
    query.addQueryItem("periodUnit", queryText(request["period"]["unit"]));
  }
  const Json data = co_await fetch("/airOpen/getFinalPrice", query);
  co_return readSolvaAnswer([&] { return readProxyCents(data); });
}

QCoro::Task<SolvaPaymentInfo> SolvaProxyApi::createProxyOrder(SolvaProxyIntent intent) {
  const SolvaAnswer answer = co_await m_transport.send("/pay/qd/createProxyOrderPay", {}, intent.request());
  const Json data = answer.data();
  std::shared_ptr<const SolvaPaymentInfo> payment;
  if (data.is_object() && data.contains("payOrder"))
    payment = readSolvaAnswer(
        [&] { return std::make_shared<const SolvaPaymentInfo>(readSolvaProxyPayment(data, intent.orderNumber())); });
  const bool isComplete = payment && (payment->paid || payment->closed ||
                                      (!payment->qrPayload.isEmpty() && !payment->amountText.isEmpty()));
  if (answer.isSuccess && isComplete) co_return SolvaPaymentInfo(*payment);
  SolvaStoreException failure =
      answer.isSuccess ? SolvaStoreException(SolvaStoreFailure::invalidResponse) : answer.refusal();
  failure.payment = payment;
  throw failure;
}

QCoro::Task<SolvaOrderStatus> SolvaProxyApi::queryOrderStatus(QString orderNo) {
  const Json data = co_await fetch("/airOpen/checkOrderState", QUrlQuery{{"orderNo", orderNo}});
  co_return readSolvaAnswer([&] { return readSolvaProxyStatus(readProxyObject(data), orderNo); });
}
