#include "commerce_controllers.h"

#include "account_controllers.h"
#include "auth_session_controller.h"
#include "backend_controllers.h"
#include "invite_rewards_controller.h"
#include "order_centre_controller.h"
#include "plan_catalog.h"
#include "plan_catalog_controller.h"
#include "plan_order_dialog.h"
#include "plan_reminder.h"
#include "services.h"
#include "subscription_indicator.h"
#include "traffic_usage_controller.h"

// Each is made of those before it.
struct CommerceControllers::Parts {
  Parts(const Services &services, BackendControllers &backend, AccountControllers &account,
        SubscriptionSnapshotState &snapshots, Clock now)
      : requests(backend.api),
        catalog(services.state, services.app, backend.api),
        checkout(services, backend, catalog, requests, orderChanges,
                 [&account] { return account.session.refreshSubscriptionForced(); }),
        plans(services, catalog, openPlanOrder),
        planActions(services, catalog, openPlanOrder, now),
        planStatus(services, planActions, now),
        orders(services, requests, orderChanges),
        traffic(
            services, backend.api, [&account] { return account.session.refreshSubscriptionView(true); }, now),
        reminder(services, snapshots, now),
        invites(services, backend) {}

  OrderRequests requests;
  OrderChanges orderChanges;
  PlanCatalog catalog;
  PlanOrderDialog checkout;
  const OpenPlanOrder openPlanOrder = [this](Plan plan, QString period) { return checkout.open(plan, period); };
  PlanCatalogController plans;
  SubscriptionActions planActions;
  SubscriptionIndicator planStatus;
  OrderCentreController orders;
  TrafficUsageController traffic;
  PlanReminder reminder;
  InviteRewardsController invites;
};

CommerceControllers::CommerceControllers(const Services &services, BackendControllers &backend,
                                         AccountControllers &account, StoreControllers &store,
                                         SubscriptionSnapshotState &snapshots, Clock now)
    : m_parts(std::make_unique<Parts>(services, backend, account, snapshots, now)),
      m_account(account),
      m_store(store) {}

CommerceControllers::~CommerceControllers() = default;

PlanCatalogController *CommerceControllers::plans() const { return &m_parts->plans; }
SubscriptionActions *CommerceControllers::planActions() const { return &m_parts->planActions; }
SubscriptionIndicator *CommerceControllers::planStatus() const { return &m_parts->planStatus; }
OrderCentreController *CommerceControllers::orders() const { return &m_parts->orders; }
TrafficUsageController *CommerceControllers::traffic() const { return &m_parts->traffic; }
InviteRewardsController *CommerceControllers::invites() const { return &m_parts->invites; }
