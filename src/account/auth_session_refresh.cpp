#include <QCoroTimer>

#include "app_controller.h"
#include "app_log.h"
#include "app_state.h"
#include "auth_session_controller.h"
#include "failure_type.h"
#include "subscription_snapshot_state.h"

using namespace std::chrono_literals;

static bool isSamePlan(const AccountSubscription &a, const AccountSubscription &b) {
  const auto plan = [](const AccountSubscription &subscription) {
    return std::tie(subscription.planId, subscription.upload, subscription.download, subscription.transferEnable,
                    subscription.expiredAt, subscription.nextResetAt);
  };
  return plan(a) == plan(b);
}

QCoro::Task<bool> AuthSessionController::reloadSubscriptionInfo() {
  if (!co_await refreshAccount(false)) co_return false;
  co_return co_await reloadNodes();
}

QCoro::Task<bool> AuthSessionController::refreshSubscriptionForced() { return refreshAccount(true); }

QCoro::Task<bool> AuthSessionController::refreshAccount(bool force) {
  const auto session = m_state.sessionProvider.read();
  if (!session || m_state.offlineModeProvider.read()) co_return false;
  const auto refresh = [=, this](Wanted wanted) { return refreshNow(session->subscription, force, wanted); };
  try {
    co_return co_await m_refresh.run(refresh, m_course.present(), force);
  } catch (const std::exception &failure) {
    appLog(QStringLiteral("refresh XBoard data failed: ") + failure.what(), LogLevel::warning);
    throw;
  }
}

// The backend may need a moment until it tells what was just changed.
QCoro::Task<bool> AuthSessionController::refreshNow(AccountSubscription known, bool force, Wanted wanted) {
  const int attempts = force ? 3 : 1;
  Outcome<bool> refreshed;
  for (int attempt = 1; attempt <= attempts; ++attempt) {
    co_await whileWanted(wanted, QCoro::sleepFor((attempt - 1) * 1s));
    refreshed = co_await whileWanted(wanted, outcomeOf(refreshOnce(known, attempt < attempts, wanted)));
    if (refreshed.value == true || isRejection(refreshed.failure)) break;
  }
  co_return refreshed.get();
}

QCoro::Task<bool> AuthSessionController::refreshOnce(AccountSubscription known, bool mustDiffer, Wanted wanted) {
  const AccountSubscription subscription =
      co_await whileWanted(wanted, m_tools.snapshots.load({.force = true, .stillWanted = wanted}));
  if (mustDiffer && isSamePlan(known, subscription)) co_return false;

  const QString formerToken = m_state.sessionProvider.read()->token;
  const QString token = co_await whileWanted(wanted, takeOverToken(m_tools, formerToken, subscription, m_exists));

  SignedInSession session = *m_state.sessionProvider.read();
  session.token = token;
  session.subscription = subscription;
  m_tools.app.publishSession(session, {.rulesKey = m_state.ruleAccountKeyProvider.read().value_or(QString())});
  m_tools.snapshots.seed(subscription);
  m_tools.surroundings.beginLoginRouting(false);

  const auto profile = co_await whileWanted(wanted, outcomeOf(m_tools.surroundings.syncSubscriptionProfile(true)));
  co_await whileWanted(wanted, m_tools.surroundings.finishLoginRouting(profile.value.value_or(std::nullopt)));
  profile.get();
  co_await whileWanted(wanted, m_offline.keep());
  co_return true;
}

QCoro::Task<bool> AuthSessionController::refreshSubscriptionView(bool force) {
  if (force) co_return co_await refreshSubscriptionForced();
  const auto session = m_state.sessionProvider.read();
  if (!session || m_state.offlineModeProvider.read()) co_return false;
  try {
    const AccountSubscription subscription =
        co_await whileWanted(m_course.present(), m_tools.snapshots.load({.stillWanted = m_course.present()}));
    m_tools.app.publishSubscription(session, subscription);
    co_await whileWanted(m_exists, m_offline.keep());
    co_return m_state.sessionProvider.read() == session;
  } catch (const std::exception &failure) {
    diagEvent("subscription.view_refresh.failed", {{"error_type", failureType(failure)}});
    throw;
  }
}
