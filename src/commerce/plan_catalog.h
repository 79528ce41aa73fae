#pragma once

#include "plan.h"
#include "shared_task.h"

class AppController;
struct AppState;
class XboardApiClient;

// The plans that the operator offers to this account. Whoever shows them shares one list, which serves for a minute.
class PlanCatalog : public QObject {
  Q_OBJECT
 public:
  PlanCatalog(const AppState &state, AppController &app, XboardApiClient &api);

  // Throws XboardAuthException, or whatever kept the request from being sent.
  QCoro::Task<QList<Plan>> fetchPlans(Wanted stillWanted = {}, bool force = false);

  // The account's own plan, also when it is no longer offered to others. None if nobody knows it.
  QCoro::Task<std::optional<Plan>> findCurrentPlan();

 private:
  QCoro::Task<QList<Plan>> requestPlanList(std::optional<qint64> id, Wanted stillWanted);

  const AppState &m_state;
  XboardApiClient &m_api;
  SharedTask<QList<Plan>> m_plans{{.freshFor = std::chrono::seconds(60)}};
};
