#pragma once

#include "checkout_purchases.h"
#include "plan_order.h"

class BackendControllers;
struct Services;

// Sells plans: opens the checkout, and brings to an end what was begun there.
class PlanOrderDialog {
 public:
  PlanOrderDialog(const Services &services, BackendControllers &backend, OrderRequests &orders, OrderChanges &changes,
                  CheckoutPurchases::Refresh refreshSubscription);

  // As OpenPlanOrder.
  QCoro::Task<bool> open(Plan plan, QString period);

 private:
  const Services &m_services;
  CheckoutIntentStore m_store;
  AppCheckoutClient m_client;
  CheckoutPurchases m_purchases;
  Existence m_exists;
};
