#include "plan_catalog_controller.h"

#include "app_log.h"
#include "app_state.h"
#include "failure_type.h"
#include "plan_catalog.h"
#include "subscription_status.h"
#include "toast_host.h"
#include "web_links.h"

PlanCatalogController::PlanCatalogController(const Services &services, PlanCatalog &catalog,
                                             OpenPlanOrder openPlanOrder)
    : m_services(services),
      m_catalog(catalog),
      m_openPlanOrder(std::move(openPlanOrder)),
      m_page(services, PageLabel::profiles,
             {.load = [this](Wanted wanted) { return loadPlans(wanted); }, .reset = [this] { forget(); }}) {
  connect(&services.state.accountSubscriptionProvider, &AnyProvider::changed, &m_rows, &NamedRows::refresh);
}

void PlanCatalogController::selectPlanType(const QString &type) {
  m_planType = enumFromText<PlanType>(type);
  showPlans();
}

QUrl PlanCatalogController::base() const {
  const auto session = m_services.state.sessionProvider.read();
  return session ? session->endpoint.resolved(QUrl("/")) : QUrl();
}

bool PlanCatalogController::isShown(const Plan &plan) const {
  const auto isOffered = [&](const QString &period) { return plan.prices.contains(period); };
  switch (m_planType) {
    case PlanType::all:
      return !plan.prices.isEmpty();
    case PlanType::recurring:
      return std::ranges::any_of(recurringPeriodKeys(), isOffered);
    case PlanType::oneTime:
      return isOffered("onetime_price");
  }
  return false;
}

void PlanCatalogController::showPlans() {
  QStringList ids;
  for (const Plan &plan : m_plans.value_or(QList<Plan>()))
    if (isShown(plan)) ids << QString::number(plan.id);
  ids.removeDuplicates();
  m_rows.setNames(ids);
  emit changed();
}

const Plan *PlanCatalogController::planWithId(const QString &id) const {
  const auto plan = std::ranges::find(*m_plans, id.toLongLong(), &Plan::id);
  return plan == m_plans->end() ? nullptr : &*plan;
}

// Only the traffic of the account's own plan can begin anew.
QStringList PlanCatalogController::periodsOf(const Plan &plan) const {
  QStringList periods;
  for (const auto &[period, price] : plan.prices) periods << period;
  const auto &account = m_services.state.accountSubscriptionProvider.read();
  const bool isForeign = account && (!hasPlan(*account) || account->planId.value_or(plan.id) != plan.id);
  if (periods.size() > 1 && isForeign) periods.removeOne("reset_price");
  return periods;
}

QString PlanCatalogController::periodOf(const Plan &plan) const {
  const QStringList periods = periodsOf(plan);
  const QString chosen = m_periods.value(plan.id);
  return periods.contains(chosen) ? chosen : periods.first();
}

QVariantMap PlanCatalogController::describe(const Plan &plan) const {
  QVariantList periods;
  for (const QString &period : periodsOf(plan))
    periods << QVariantMap{{"value", period}, {"text", planPeriodLabel(period)}};
  const QString period = periodOf(plan);
  const qint64 price = plan.prices.value(period);
  const auto &account = m_services.state.accountSubscriptionProvider.read();
  return {{"id", QString::number(plan.id)},
          {"name", plan.name},
          {"description", plan.description},
          {"isCurrent", account && account->planId == plan.id},
          {"periods", periods},
          {"period", period},
          {"periodText", planPeriodLabel(period)},
          {"amount", price > 0 ? formatYuanAmount(price) : QString()},
          {"isOneTime", period == "onetime_price"},
          {"traffic", formatPlanTraffic(plan.transferEnable)},
          {"speed", plan.speedLimit ? QString("%1 Mbps").arg(*plan.speedLimit) : qtTrId("noLimit")},
          {"devices", plan.deviceLimit ? QString::number(*plan.deviceLimit) : qtTrId("noLimit")},
          {"isSoldOut", plan.soldOut},
          {"isForSale", plan.sell && !plan.soldOut}};
}

void PlanCatalogController::choosePeriod(const QString &planId, const QString &period) {
  m_periods.insert(planId.toLongLong(), period);
  m_rows.refresh();
}

void PlanCatalogController::refresh() {
  if (loading()) return;
  m_isStale = true;
  m_page.requestReload();
}

QCoro::Task<> PlanCatalogController::loadPlans(Wanted wanted) {
  const bool isStale = std::exchange(m_isStale, false);
  const auto loaded = co_await m_loading.during(m_exists, m_catalog.fetchPlans(wanted, isStale));
  if (loaded.failure) m_isStale |= isStale;
  if (failureAs<SupersededRequest>(loaded.failure)) co_return;
  m_failed = !loaded.value;
  if (loaded.value) m_plans = loaded.value;
  if (m_failed) appLog("load XBoard plans failed: " + failureText(loaded.failure), LogLevel::warning);
  showPlans();
  if (loaded.failure) std::rethrow_exception(loaded.failure);
}

void PlanCatalogController::forget() {
  m_rows.setNames({});
  m_plans.reset();
  m_failed = false;
  emit changed();
}

QCoro::Task<> PlanCatalogController::open(QString address) {
  if (!co_await m_services.links.open(address)) m_services.toasts.show(qtTrId("supportOpenBrowserFailed"));
}

void PlanCatalogController::buyPlan(const QString &planId) {
  const Plan *plan = m_plans ? planWithId(planId) : nullptr;
  if (!m_ordering && m_page.canLoad() && plan) detach(order(*plan));
}

// The checkout may have changed what is on offer, such as the last place of a plan.
QCoro::Task<> PlanCatalogController::order(Plan plan) {
  const auto bought = co_await m_ordering.during(m_exists, m_openPlanOrder(plan, periodOf(plan)));
  m_isStale |= bought.value == true;
  m_page.requestReload();
}
