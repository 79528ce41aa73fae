#include "plan_controller.h"

#include "api_failure_text.h"
#include "subscription_status.h"
#include "toast_host.h"

PlanController::PlanController(AppState &state, ToastHost &toasts, Refresh refresh, std::function<bool()> offersPlans)
    : m_state(state), m_toasts(toasts), m_refresh(std::move(refresh)), m_offersPlans(std::move(offersPlans)) {
  for (const AnyProvider *provider : std::initializer_list<const AnyProvider *>{
           &state.accountSubscriptionProvider, &state.sessionProvider, &state.offlineModeProvider})
    connect(provider, &AnyProvider::changed, this, &PlanController::changed);
}

QString gigabytesText(double bytes) {
  const double gigabytes = bytes / (1 << 30);
  return QString::number(gigabytes, 'f', gigabytes < 100 ? 1 : 0) + " GB";
}

QStringList PlanController::amounts() const {
  const AccountSubscription plan = subscription().value_or(AccountSubscription());
  return {gigabytesText(double(plan.upload) + plan.download), gigabytesText(remainingBytes(plan)),
          gigabytesText(plan.transferEnable)};
}

double PlanController::usage() const {
  if (!hasTraffic()) return 0;
  return std::clamp((double(subscription()->upload) + subscription()->download) / subscription()->transferEnable, 0.,
                    1.);
}

bool PlanController::refreshable() const {
  return m_refresh && m_state.sessionProvider.read() && !m_state.offlineModeProvider.read();
}

void PlanController::refresh() {
  if (refreshable() && !m_refreshing) detach(runRefresh());
}

QCoro::Task<> PlanController::runRefresh() {
  const auto done = co_await m_refreshing.during(m_exists, m_refresh());
  if (done.failure)
    reportApiFailure(m_toasts, qtTrId("refreshSubscription"), done.failure);
  else if (!*done.value)
    m_toasts.show(qtTrId("requestFailed"));
}
