#include "store_controllers.h"

#include "backend_controllers.h"
#include "services.h"
#include "solva_proxy_api.h"
#include "solva_proxy_ip_controller.h"
#include "solva_sms_controller.h"
#include "solva_store_home_controller.h"

// Each is made of those before it.
struct StoreControllers::Parts {
  Parts(const Services &services, BackendControllers &backend, const Deployment::Store &store)
      : history(services.secrets),
        api(backend.connected, store),
        purchases(history, api),
        proxyReceipts(services.secrets),
        proxyApi(backend.connected, store),
        proxyPurchases(proxyReceipts, proxyApi),
        smsReceipts(services.secrets),
        smsCustomers(services.secrets),
        smsApi(backend.connected, store),
        smsPurchases(smsReceipts, smsApi),
        home(services, history, api, purchases, store.payTypes, servicePages(services, store)) {}

  SolvaStoreHomeController::ServicePages servicePages(const Services &services, const Deployment::Store &store) {
    return {{solvaSms,
             [=, this](bool withOrders) {
               return std::make_unique<SolvaSmsController>(services, smsCustomers, smsReceipts, smsApi, smsPurchases,
                                                           withOrders);
             }},
            {solvaProxyIp, [=, this](bool withOrders) {
               return std::make_unique<SolvaProxyIpController>(services, store, proxyReceipts, proxyApi, proxyPurchases,
                                                               withOrders);
             }}};
  }

  SolvaOrderHistoryStore history;
  SolvaStoreApi api;
  SolvaPurchases purchases;
  SolvaProxyReceiptStore proxyReceipts;
  SolvaProxyApi proxyApi;
  SolvaProxyPurchases proxyPurchases;
  SolvaSmsReceiptStore smsReceipts;
  SolvaCustomerSessionStore smsCustomers;
  SolvaSmsApi smsApi;
  SolvaSmsPurchases smsPurchases;
  SolvaStoreHomeController home;
};

StoreControllers::StoreControllers(const Services &services, BackendControllers &backend,
                                   const Deployment::Store &store)
    : m_parts(std::make_unique<Parts>(services, backend, store)) {}

StoreControllers::~StoreControllers() = default;

SolvaStoreHomeController *StoreControllers::home() const { return &m_parts->home; }
