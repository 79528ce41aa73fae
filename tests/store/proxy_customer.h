#pragma once

#include "../backend/backend_client.h"
#include "solva_proxy_api.h"
#include "solva_purchases.h"

// One start of the program in which somebody buys IP services from the partner.
struct ProxyCustomer : BackendClient {
  explicit ProxyCustomer(const SandboxBackend &sandbox,
                         std::shared_ptr<const ProgramHome> disk = std::make_shared<const ProgramHome>())
      : BackendClient(sandbox.deployment, std::move(disk)),
        web(sandbox.deployment.store.web),
        api(backend.connected, sandbox.deployment.store) {}

  // What he wants: always the same, and each time a purchase of its own.
  SolvaProxyReceipt wish(int pieces = 2) const {
    const Json request{{"serviceId", "static-datacenter-ipv4"},
                       {"country", "US"},
                       {"period", 3},
                       {"planId", "basic"},
                       {"quantity", pieces}};
    return {.intent = newSolvaProxyIntent({.request = canonicalProxyRequest(request),
                                           .quotedCents = 7500,
                                           .email = " Lin@Example.com",
                                           .payType = 4,
                                           .remark = "for\nthe shop",
                                           .payUrl = web})};
  }
  // With the order that he reviewed, he presses whatever leads on from here.
  QCoro::Task<> press() {
    const SolvaProxyReceipt receipt = (co_await whileWanted(m_exists, receipts.load(owner)))[0];
    SolvaProxyProgress now =
        co_await whileWanted(m_exists, receipt.requestAttempted ? purchases.check(owner, receipt)
                                                                : purchases.confirm(owner, receipt, false));
    if (now.isConfirmed && now.order.state() == SolvaOrderState::uncertain)
      now = co_await whileWanted(m_exists, purchases.confirm(owner, now.order, true));
    code = codeOf(now);
  }
  // With which he can pay.
  static QString codeOf(const SolvaProxyProgress &progress) {
    return progress.isConfirmed && progress.order.payment ? progress.order.payment->qrPayload : QString();
  }
  QString code;

  SolvaProxyProgress review(const SolvaProxyReceipt &receipt) { return resultOf(purchases.save(owner, receipt)); }
  SolvaProxyProgress confirm(const SolvaProxyReceipt &receipt, bool again = false) {
    return resultOf(purchases.confirm(owner, receipt, again));
  }
  SolvaProxyProgress check(const SolvaProxyReceipt &receipt) { return resultOf(purchases.check(owner, receipt)); }
  QList<SolvaProxyReceipt> kept() { return resultOf(receipts.load(owner)); }

  const QString owner = "the account";
  const QString web;
  SolvaProxyReceiptStore receipts{secrets};
  SolvaProxyApi api;
  SolvaProxyPurchases purchases{receipts, api};

 private:
  Existence m_exists;
};
