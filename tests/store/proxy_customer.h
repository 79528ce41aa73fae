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
  // He presses whatever leads on from here.
  QCoro::Task<> press() {
    const auto begun = co_await whileWanted(m_exists, receipts.load(owner));
    if (begun.isEmpty()) co_return co_await reviewed(wish());
    const SolvaProxyReceipt receipt = begun[0];
    if (!receipt.requestAttempted) co_return co_await confirmed(receipt, false);
    const SolvaProxyProgress asked = co_await whileWanted(m_exists, purchases.check(owner, receipt));
    const bool isUncertain = asked.order.state() == SolvaOrderState::uncertain;
    if (asked.isConfirmed && isUncertain) co_await confirmed(asked.order, true);
  }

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
  QCoro::Task<> reviewed(SolvaProxyReceipt receipt) { co_await purchases.save(owner, receipt); }
  QCoro::Task<> confirmed(SolvaProxyReceipt receipt, bool again) { co_await purchases.confirm(owner, receipt, again); }

  Existence m_exists;
};
