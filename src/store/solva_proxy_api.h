#pragma once

#include "deployment.h"
#include "proxy_ip_catalog.h"
#include "solva_proxy_receipt.h"
#include "solva_transport.h"

// The partner's IP services. Its failures are SolvaStoreExceptions.
class SolvaProxyApi {
 public:
  SolvaProxyApi(HttpClient &http, const Deployment::Store &store);

  QCoro::Task<QList<SolvaProxyService>> fetchServices();
  QCoro::Task<ProxyIpCatalog> fetchServiceOptions(QString serviceId, QString planId);
  // In cents, for a request of the catalogue.
  QCoro::Task<qint64> fetchFinalPrice(Json request);
  // The same intent gets the same order, however often it is sent.
  QCoro::Task<SolvaPaymentInfo> createProxyOrder(SolvaProxyIntent intent);
  QCoro::Task<SolvaOrderStatus> queryOrderStatus(QString orderNo);

 private:
  QCoro::Task<Json> fetch(QString path, QUrlQuery query);

  SolvaTransport m_transport;
};
