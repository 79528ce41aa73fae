#include "plan_catalog.h"

#include "account_api.h"
#include "api_replies.h"
#include "app_controller.h"
#include "app_state.h"
#include "failures.h"
#include "rejection.h"

PlanCatalog::PlanCatalog(const AppState &state, AppController &app, XboardApiClient &api) : m_state(state), m_api(api) {
  connect(&app, &AppController::accountEnding, this, [this] { m_plans.reset(); });
}

QCoro::Task<QList<Plan>> PlanCatalog::fetchPlans(Wanted stillWanted, bool force) {
  return m_plans.run([this](Wanted wanted) { return requestPlanList({}, wanted); }, std::move(stillWanted), force);
}

static const Plan *planWithId(const QList<Plan> &plans, std::optional<qint64> id) {
  const auto found = std::ranges::find(plans, id, &Plan::id);
  return id && found != plans.end() ? &*found : nullptr;
}

QCoro::Task<std::optional<Plan>> PlanCatalog::findCurrentPlan() {
  const AccountSubscription account = m_state.accountSubscriptionProvider.read().value_or(AccountSubscription());
  const QList<Plan> atHand = m_plans.isFresh() ? co_await fetchPlans() : QList<Plan>();
  if (const Plan *plan = planWithId(atHand, account.planId)) co_return *plan;
  if (account.planId) {
    const auto own = co_await outcomeOf(requestPlanList(account.planId, {}));
    const auto *refusal = failureAs<XboardAuthException>(own.failure);
    // Some backends answer this only for plans that are on offer; the whole list may know it then.
    const bool mayGoOn = refusal && refusal->kind != XboardAuthFailure::authenticationRejected;
    const QList<Plan> plans = mayGoOn ? QList<Plan>() : own.get();
    if (const Plan *plan = planWithId(plans, account.planId)) co_return *plan;
  }

  const QList<Plan> plans = co_await fetchPlans();
  if (const Plan *plan = planWithId(plans, account.planId)) co_return *plan;
  const QString name = account.plan ? account.plan->name.value_or(QString()).trimmed() : QString();
  const auto named = std::ranges::find(plans, name, &Plan::name);
  co_return named == plans.end() ? std::nullopt : std::optional(*named);
}

QCoro::Task<QList<Plan>> PlanCatalog::requestPlanList(std::optional<qint64> id, Wanted stillWanted) {
  const auto session = m_state.sessionProvider.read();
  if (!session || m_state.offlineModeProvider.read()) throw SupersededRequest();
  const QString path = "/api/v1/user/plan/fetch";
  const HttpRequest request = authorizedRequest(*session, id ? path + "?id=" + QString::number(*id) : path);
  const HttpResponse answer = co_await m_api.send(request, {.retry = readOnly, .stillWanted = stillWanted});
  const QString failure =
      isRejection(answer.status) ? qtTrId("登录状态已失效，请重新登录") : qtTrId("套餐接口暂时不可用");
  co_return parsePlanList(answer.url, co_await readApiObject(answer, qtTrId("套餐接口"), failure));
}
