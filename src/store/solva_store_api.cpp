#include "solva_store_api.h"

#include "solva_fields.h"

using enum SolvaStoreFailure;

namespace {

bool isSuccess(const Json &code) { return code == 0 || code == "0"; }

constexpr qsizetype mostProducts = 1000;

// Of a longer list its beginning.
QList<SolvaProduct> readCatalogue(const Json &list, int productType) {
  requireSolva(list.is_array(), "Invalid Solva catalog");
  QList<SolvaProduct> products;
  QSet<QString> ids;
  for (const Json &entry : list) {
    if (products.size() == mostProducts) break;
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
    : m_transport(http, store.api, mannerOfGoods(&isSuccess)), m_web(store.web) {}

QCoro::Task<QList<SolvaProduct>> SolvaStoreApi::fetchCatalogue(int productType) {
  if (!isSolvaProductType(productType)) throw SolvaStoreException(invalidInput);
  const bool isSimCards = productType == solvaSimCard;
  const QUrlQuery query = isSimCards ? QUrlQuery() : QUrlQuery{{"productType", QString::number(productType)}};
  const SolvaAnswer answer =
      co_await m_transport.send(isSimCards ? "/airOpen/phoneCards" : "/airOpen/queryProductCategory", query);
  const Json data = answer.expectData();
  co_return readSolvaAnswer([&] { return readCatalogue(data, productType); });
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

  const Json data = answer.data();
  std::shared_ptr<const SolvaPaymentInfo> payment;
  if (data.is_object() && data.contains("payOrder"))
    payment = readSolvaAnswer([&] {
      const QString message = readSolvaText(answer.body, "msg", 4000);
      return std::make_shared<const SolvaPaymentInfo>(readSolvaPayment(data, intent.orderNumber(), message));
    });
  if (answer.isSuccess && payment && isComplete(*payment, data)) co_return SolvaPaymentInfo(*payment);
  SolvaStoreException failure = answer.isSuccess ? SolvaStoreException(invalidResponse) : answer.refusal();
  failure.payment = payment;
  throw failure;
}

QCoro::Task<SolvaOrderStatus> SolvaStoreApi::queryOrderStatus(QString orderNo) {
  const bool isMembership = orderNo.startsWith("ZH");
  const QUrlQuery query{{"orderNo", orderNo}};
  const SolvaAnswer answer =
      co_await m_transport.send(isMembership ? "/pay/qd/desktop/emby/status" : "/airOpen/checkOrderState", query);
  const Json data = answer.expectData();
  co_return readSolvaAnswer([&] {
    requireSolva(data.is_object(), "Invalid Solva response object");
    return readSolvaStatus(data, orderNo);
  });
}
