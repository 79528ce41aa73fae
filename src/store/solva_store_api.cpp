#include "solva_store_api.h"

#include "solva_fields.h"

using namespace std::chrono_literals;
using enum SolvaStoreFailure;

namespace {

// A payment service may need its time, and an order without an answer is an uncertain one.
constexpr HttpLimits patient{.receive = 20s, .whole = 20s, .body = 2 << 20};

bool isSuccess(const Json &code) { return code == 0 || code == "0"; }

SolvaStoreException refusalOf(const SolvaAnswer &answer) {
  if (answer.status != 200) return SolvaStoreException(http, answer.status);
  const Json code = answer.body.value("code", Json());
  if (code.is_number_integer()) return SolvaStoreException(api, code.get<qint64>());
  bool isNumber = false;
  const qint64 number = code.is_string() ? jsonToText(code).toLongLong(&isNumber) : 0;
  return SolvaStoreException(api, isNumber ? std::optional(number) : std::nullopt);
}

bool isAccepted(const SolvaAnswer &answer) {
  return answer.status == 200 && isSuccess(answer.body.value("code", Json()));
}

// What a reader makes of an answer.
template <class Read>
auto readAnswer(Read read) {
  try {
    return read();
  } catch (const FormatError &) {
    throw SolvaStoreException(invalidResponse);
  }
}

QList<SolvaProduct> readCatalogue(const Json &list, int productType) {
  requireSolva(list.is_array() && list.size() <= 1000, "Invalid Solva catalog");
  QList<SolvaProduct> products;
  QSet<QString> ids;
  for (const Json &entry : list) {
    products << readSolvaProduct(entry, productType);
    ids << products.last().id;
  }
  requireSolva(ids.size() == products.size(), "Duplicate Solva option");
  return products;
}

// Whether the buyer can go on with it.
bool isComplete(const SolvaPaymentInfo &payment, const Json &data) {
  if (payment.closed) return true;
  if (payment.amountText.isEmpty()) return false;
  const Json code = data.value("code", Json(1));
  return payment.paid || (!payment.qrPayload.isEmpty() && (code == 1 || code == "1"));
}

}  // namespace

SolvaStoreApi::SolvaStoreApi(HttpClient &http, const Deployment::Store &store)
    : m_transport(http, store.api, patient), m_web(store.web) {}

QCoro::Task<QList<SolvaProduct>> SolvaStoreApi::fetchCatalogue(int productType) {
  if (!isSolvaProductType(productType)) throw SolvaStoreException(invalidInput);
  const bool isSimCards = productType == solvaSimCard;
  const QUrlQuery query = isSimCards ? QUrlQuery() : QUrlQuery{{"productType", QString::number(productType)}};
  const SolvaAnswer answer =
      co_await m_transport.send(isSimCards ? "/airOpen/phoneCards" : "/airOpen/queryProductCategory", query);
  if (!isAccepted(answer)) throw refusalOf(answer);
  co_return readAnswer([&] { return readCatalogue(answer.body.value("data", Json()), productType); });
}

QCoro::Task<SolvaPaymentInfo> SolvaStoreApi::createAccountOrder(SolvaCheckoutIntent intent) {
  Json wish{{"checkoutId", intent.checkoutId},
            {"payEmail", intent.email},
            {"payPlanId", intent.specId},
            {"payAmount", intent.quantity},
            {"payType", intent.method},
            {"payRemark", intent.remark},
            {"payUrl", m_web}};
  if (intent.productType == solvaSimCard) wish["shippingAddress"] = intent.shippingAddress;
  const bool isMembership = intent.productType == solvaMembership;
  const SolvaAnswer answer = co_await m_transport.send(
      isMembership ? "/pay/qd/desktop/emby/checkout" : "/pay/qd/createAccountOrderPay", {}, wish);

  const Json data = answer.body.value("data", Json());
  std::shared_ptr<const SolvaPaymentInfo> payment;
  if (data.is_object() && data.contains("payOrder"))
    payment = readAnswer([&] {
      const QString message = readSolvaText(answer.body, "msg", 4000);
      return std::make_shared<const SolvaPaymentInfo>(readSolvaPayment(data, intent.orderNumber(), message));
    });
  if (isAccepted(answer) && payment && isComplete(*payment, data)) co_return SolvaPaymentInfo(*payment);
  SolvaStoreException failure = isAccepted(answer) ? SolvaStoreException(invalidResponse) : refusalOf(answer);
  failure.payment = payment;
  throw failure;
}

QCoro::Task<SolvaOrderStatus> SolvaStoreApi::queryOrderStatus(QString orderNo) {
  const bool isMembership = orderNo.startsWith("ZH");
  const QUrlQuery query{{"orderNo", orderNo}};
  const SolvaAnswer answer =
      co_await m_transport.send(isMembership ? "/pay/qd/desktop/emby/status" : "/airOpen/checkOrderState", query);
  if (!isAccepted(answer)) throw refusalOf(answer);
  co_return readAnswer([&] {
    const Json data = answer.body.value("data", Json());
    requireSolva(data.is_object(), "Invalid Solva response object");
    return readSolvaStatus(data, orderNo);
  });
}
