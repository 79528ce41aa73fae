#include "commerce_controllers.h"

#include "backend_controllers.h"
#include "orders.h"
#include "plan_catalog.h"
#include "plan_order.h"
#include "services.h"

// Each is made of those before it.
struct CommerceControllers::Parts {
  Parts(const Services &services, BackendControllers &backend)
      : orders(backend.api), plans(services.state, services.app, backend.api) {}

  OrderRequests orders;
  OrderChanges orderChanges;
  PlanCatalog plans;
  const OpenPlanOrder openPlanOrder;  // empty until there is a checkout
};

CommerceControllers::CommerceControllers(const Services &services, BackendControllers &backend)
    : m_parts(std::make_unique<Parts>(services, backend)) {}

CommerceControllers::~CommerceControllers() = default;
