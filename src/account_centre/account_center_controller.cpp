#include "account_center_controller.h"

#include "api_failure_text.h"
#include "app_controller.h"
#include "app_state.h"
#include "auth_session_controller.h"
#include "login_ip_controller.h"
#include "proxy_groups.h"
#include "subscription_snapshot_state.h"
#include "toast_host.h"

AccountCenterController::AccountCenterController(const Services &services, AccountRequests &requests,
                                                 AuthSessionController &session, SubscriptionSnapshotState &snapshots,
                                                 LoginIpController &logins)
    : m_services(services),
      m_requests(requests),
      m_session(session),
      m_snapshots(snapshots),
      m_logins(logins),
      m_profile(
          services, PageLabel::tools, "XBoard user info", [this](Wanted wanted) { return load(wanted); },
          [this] { emit changed(); }) {
  connect(&services.state.accountSubscriptionProvider, &AnyProvider::changed, this, &AccountCenterController::changed);
}

QString AccountCenterController::plan() const {
  const auto &subscription = m_services.state.accountSubscriptionProvider.read();
  const auto plan = subscription ? subscription->plan : std::nullopt;
  return firstNonBlankText({plan ? plan->name.value_or(QString()) : QString(), qtTrId("noActivePlan")});
}

QString AccountCenterController::expiry() const {
  const auto &subscription = m_services.state.accountSubscriptionProvider.read();
  if (!subscription || !subscription->plan) return {};
  const auto end = profile().expiredAt ? profile().expiredAt : subscription->expiredAt;
  if (!end) return qtTrId("unlimitedTime");
  return qtTrId("memberValidUntil") + ' ' + QDateTime::fromSecsSinceEpoch(*end).date().toString(Qt::ISODate);
}

QCoro::Task<UserProfileSummary> AccountCenterController::load(Wanted wanted) {
  detach(loadPlan(wanted));
  return m_requests.fetchUserInfo(m_services.state.sessionProvider.read(), wanted);
}

// All views show the same plan. The gateway that tells it may be slow, or fail, while the account API answers.
QCoro::Task<> AccountCenterController::loadPlan(Wanted wanted) {
  const auto session = m_services.state.sessionProvider.read();
  const auto plan = co_await whileWanted(wanted, outcomeOf(m_snapshots.load({.force = true, .stillWanted = wanted})));
  if (plan.value) m_services.app.publishSubscription(session, *plan.value);
}

void AccountCenterController::refresh() {
  if (m_refreshing) return;
  detach(refreshAll());
  detach(refreshSubscription());
}

QCoro::Task<> AccountCenterController::refreshAll() { co_await m_refreshing.during(m_exists, reloadAll()); }

QCoro::Task<> AccountCenterController::reloadAll() {
  const auto logins = m_logins.reload();
  co_await m_profile.reload();
  co_await logins;
}

// Another plan may have other nodes. That takes its time, and the page shows none of it.
QCoro::Task<> AccountCenterController::refreshSubscription() {
  co_await outcomeOf(m_session.refreshSubscriptionView(true));
}

void AccountCenterController::changePassword(const QString &oldPassword, const QString &newPassword) {
  if (!m_changingPassword) detach(savePassword(oldPassword, newPassword));
}

QCoro::Task<> AccountCenterController::savePassword(QString oldPassword, QString newPassword) {
  const auto saved = co_await m_changingPassword.during(
      whileSameAccount(m_exists, m_services.state),
      m_requests.changePassword(m_services.state.sessionProvider.read(), oldPassword, newPassword));
  if (saved.failure) {
    reportApiFailure(m_services.toasts, qtTrId("changePasswordTitle"), saved.failure);
    if (isOfTypedText(saved.failure)) emit oldPasswordRefused();
    co_return;
  }
  m_session.rememberPassword(newPassword);
  m_services.toasts.show(qtTrId("passwordChanged"));
  emit passwordChanged();
  co_await reloadAll();
}
