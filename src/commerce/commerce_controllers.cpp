#include "commerce_controllers.h"

#include "account_controllers.h"
#include "auth_session_controller.h"
#include "backend_controllers.h"
#include "order_centre_controller.h"
#include "plan_catalog.h"
#include "plan_catalog_controller.h"
#include "plan_order.h"
#include "services.h"
#include "subscription_actions.h"
#include "traffic_usage_controller.h"

// Each is made of those before it.
struct CommerceControllers::Parts {
  Parts(const Services &services, BackendControllers &backend, AccountControllers &account, Clock now)
      : requests(backend.api),
        catalog(services.state, services.app, backend.api),
        plans(services, catalog, openPlanOrder),
        planActions(services, catalog, openPlanOrder, now),
        orders(services, requests, orderChanges),
        traffic(
            services, backend.api, [&account] { return account.session.refreshSubscriptionView(true); }, now) {}

  OrderRequests requests;
  OrderChanges orderChanges;
  PlanCatalog catalog;
  const OpenPlanOrder openPlanOrder;  // empty until there is a checkout
  PlanCatalogController plans;
  SubscriptionActions planActions;
  OrderCentreController orders;
  TrafficUsageController traffic;
};

CommerceControllers::CommerceControllers(const Services &services, BackendControllers &backend,
                                         AccountControllers &account, Clock now)
    : m_parts(std::make_unique<Parts>(services, backend, account, now)), m_account(account) {}

CommerceControllers::~CommerceControllers() = default;

PlanCatalogController *CommerceControllers::plans() const { return &m_parts->plans; }
SubscriptionActions *CommerceControllers::planActions() const { return &m_parts->planActions; }
OrderCentreController *CommerceControllers::orders() const { return &m_parts->orders; }
TrafficUsageController *CommerceControllers::traffic() const { return &m_parts->traffic; }

void CommerceControllers::retranslate() {
  m_parts->orders.retranslate();
  m_parts->plans.retranslate();
  emit m_parts->planActions.changed();
}
