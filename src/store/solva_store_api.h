#pragma once

#include "deployment.h"
#include "solva_product.h"
#include "solva_stored_order.h"
#include "solva_transport.h"

// The partner's accounts, memberships and SIM cards. Its failures are SolvaStoreExceptions.
class SolvaStoreApi {
 public:
  SolvaStoreApi(HttpClient &http, const Deployment::Store &store);

  QCoro::Task<QList<SolvaProduct>> fetchCatalogue(int productType);
  // The same intent gets the same order, however often it is sent.
  QCoro::Task<SolvaPaymentInfo> createAccountOrder(SolvaCheckoutIntent intent);
  QCoro::Task<SolvaOrderStatus> queryOrderStatus(QString orderNo);

 private:
  SolvaTransport m_transport;
  const QString m_web;
};
