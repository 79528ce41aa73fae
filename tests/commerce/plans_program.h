#pragma once

#include "../backend/backend_client.h"
#include "../backend/sandbox_session.h"
#include "plan.h"
#include "plan_catalog.h"
#include "plan_order.h"

// Somebody who is signed in, the plans that he is offered, and a checkout that notes what it was opened for.
struct PlansProgram : BackendClient {
  explicit PlansProgram(const SandboxBackend &backend, const Json &offer) : BackendClient(backend.deployment) {
    backend.change({{"answers", {{"/api/v1/user/plan/fetch", {{"status", 200}, {"body", {{"data", offer}}}}}}}});
  }

  void signIn(AccountSubscription plan = {}, const QString &email = "classic@tarsil.test") {
    SignedInSession session{.endpoint = host(), .token = email, .authData = email, .subscription = std::move(plan)};
    session.subscription.email = email;
    app.publishSession(session);
  }

  QStringList orders;
  SharedResult<bool> bought;
  const OpenPlanOrder openPlanOrder = [this](const Plan &plan, const QString &period) {
    orders << plan.name + ' ' + period;
    return bought.join();
  };
  PlanCatalog catalog{state, app, this->backend.api};
};
