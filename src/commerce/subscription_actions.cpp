#include "subscription_actions.h"

#include "api_failure_text.h"
#include "app_controller.h"
#include "app_state.h"
#include "dialogs.h"
#include "enum_text.h"
#include "guarded_call.h"
#include "plan_catalog.h"
#include "toast_host.h"

SubscriptionActions::SubscriptionActions(const Services &services, PlanCatalog &plans, OpenPlanOrder openPlanOrder,
                                         Clock clock)
    : m_services(services),
      m_plans(plans),
      m_openPlanOrder(std::move(openPlanOrder)),
      m_clock(clock),
      m_time(services.state.accountSubscriptionProvider, clock),
      m_running([this] { emit changed(); }) {
  connect(&services.state.accountSubscriptionProvider, &AnyProvider::changed, this, &SubscriptionActions::changed);
  connect(&m_time, &PlanExpiryCardState::changed, this, &SubscriptionActions::changed);
}

const std::optional<AccountSubscription> &SubscriptionActions::subscription() const {
  return m_services.state.accountSubscriptionProvider.read();
}

QStringList SubscriptionActions::actions() const {
  QStringList names;
  for (const auto action : availableSubscriptionActions(subscription(), m_clock())) names << nameOf(action);
  return names;
}

bool SubscriptionActions::isAvailable(SubscriptionPlanAction action) const {
  return availableSubscriptionActions(subscription(), m_clock()).contains(action);
}

bool SubscriptionActions::resetsBeforeEnd() const {
  if (!subscription()) return false;
  const std::optional<Moment> expiry = expiryTime(*subscription()), reset = nextResetTime(*subscription());
  return expiry && reset && m_clock() < *reset && *reset < *expiry;
}

QString SubscriptionActions::resetSchedule() const {
  const std::optional<Moment> expiry = subscription() ? expiryTime(*subscription()) : std::nullopt;
  if (!expiry) return qtTrId("subscriptionResetNoSchedule");
  if (*expiry <= m_clock()) return qtTrId("subscriptionResetExpired");
  const std::optional<Moment> reset = nextResetTime(*subscription());
  if (reset && *reset >= *expiry) return qtTrId("subscriptionResetAfterEnd");
  if (!resetsBeforeEnd()) return qtTrId("subscriptionResetScheduleUnavailable");
  return nextResetText(*reset, m_clock());
}

void SubscriptionActions::run(const QString &action) {
  if (!m_running) detach(runAction(enumFromText<SubscriptionPlanAction>(action)));
}

QCoro::Task<> SubscriptionActions::runAction(SubscriptionPlanAction action) {
  if (!isAvailable(action)) co_return;
  if (m_services.state.offlineModeProvider.read())
    co_return m_services.toasts.showNow(qtTrId("onlineFeaturesUnavailableOffline"));
  m_latest = action;
  // A question that stands open doesn't concern the next account.
  const Wanted isSameAccount = whileSameAccount(m_exists, m_services.state);
  const auto done = co_await m_running.during(m_exists, perform(action, isSameAccount));
  if (!done.failure || failureAs<SupersededRequest>(done.failure)) co_return;
  const bool isReset = action == SubscriptionPlanAction::reset;
  reportFailure(m_services.toasts, isReset ? qtTrId("resetTrafficAction") : qtTrId("renewPlanAction"), done.failure,
                userMessageOf(done.failure, qtTrId("planCatalogFailed")));
}

QCoro::Task<> SubscriptionActions::perform(SubscriptionPlanAction action, Wanted isSameAccount) {
  if (action == SubscriptionPlanAction::upgrade) co_return co_await upgrade(isSameAccount);
  const bool isReset = action == SubscriptionPlanAction::reset;
  if (isReset && subscription()->expiredAt && !co_await whileWanted(isSameAccount, confirmReset())) co_return;

  const std::optional<Plan> plan = co_await whileWanted(isSameAccount, findPlan());
  if (!isAvailable(action)) co_return;
  if (!plan) co_return m_services.toasts.show(qtTrId("subscriptionPlanUnavailable"));
  const QString period = isReset ? resetPeriodOf(*plan) : co_await whileWanted(isSameAccount, chooseRenewal(*plan));
  if (!period.isEmpty()) co_await m_openPlanOrder(*plan, period);
}

QCoro::Task<> SubscriptionActions::upgrade(Wanted isSameAccount) {
  const Question question{.text = qtTrId("subscriptionUpgradeNotice"),
                          .title = qtTrId("upgradePlanAction"),
                          .confirm = {.name = "subscription-upgrade-confirm"},
                          .cancel = {.name = "subscription-upgrade-cancel"},
                          .icon = "upgrade",
                          .name = "subscription-upgrade-confirm-dialog"};
  const auto sure = co_await whileWanted(isSameAccount, m_services.dialogs.confirm(question));
  if (sure == true) openPlans();
}

void SubscriptionActions::openPlans() {
  emit plansOpened();
  m_services.state.currentPageLabelProvider.set(PageLabel::profiles);
}

QCoro::Task<bool> SubscriptionActions::confirmReset() {
  const QVariantMap properties{{"plan", QVariant::fromValue(this)}};
  const QVariant sure = co_await m_services.dialogs.show("Tarsil/Commerce/TrafficResetNoticeDialog.qml", properties);
  co_return sure.toBool();
}

QCoro::Task<std::optional<Plan>> SubscriptionActions::findPlan() {
  if (!m_services.state.sessionProvider.read() || m_services.state.offlineModeProvider.read()) co_return std::nullopt;
  co_return co_await m_plans.findCurrentPlan();
}

QString SubscriptionActions::resetPeriodOf(const Plan &plan) {
  if (plan.prices.contains("reset_price")) return "reset_price";
  m_services.toasts.show(qtTrId("trafficResetUnavailable"));
  return {};
}

QCoro::Task<QString> SubscriptionActions::chooseRenewal(Plan plan) {
  QVariantList periods;
  for (const QString &period : recurringPeriodKeys())
    if (const qint64 *price = plan.prices.find(period))
      periods << QVariantMap{{"value", period}, {"text", planPeriodLabel(period)}, {"price", formatYuan(*price)}};
  if (!plan.renew || periods.isEmpty()) {
    m_services.toasts.show(qtTrId("renewalUnavailable"));
    co_return QString();
  }
  // Who still has traffic to lose may take a renewal for a reset.
  const bool isRunning = !evaluateSubscriptionStatus(subscription(), m_clock()).expired;
  const QVariantMap properties{{"periods", periods}, {"keepsTraffic", isRunning}};
  const QVariant period = co_await m_services.dialogs.show("Tarsil/Commerce/RenewalPeriodPicker.qml", properties);
  co_return period.toString();
}
