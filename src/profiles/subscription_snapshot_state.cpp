#include "subscription_snapshot_state.h"

using namespace std::chrono_literals;

// Until the plan expires or its traffic begins anew, but not for long.
static std::chrono::milliseconds freshTimeOf(const AccountSubscription &subscription,
                                             std::chrono::system_clock::time_point now) {
  const auto since1970 = std::chrono::floor<std::chrono::milliseconds>(now.time_since_epoch());
  const qint64 seconds = since1970.count() / 1000;
  std::chrono::milliseconds time = 30s;
  for (const auto &moment : {subscription.expiredAt, subscription.nextResetAt})
    if (moment > seconds && moment < seconds + 30) time = std::min(time, std::chrono::seconds(*moment) - since1970);
  return time;
}

SubscriptionSnapshotState::SubscriptionSnapshotState(SubscriptionSummary &summary, LiveState &state, AppController &app,
                                                     Clock now)
    : m_summary(summary),
      m_state(state),
      m_load({.freshFor = [now](const AccountSubscription &loaded) { return freshTimeOf(loaded, now()); },
              .backOff = {30s, 60s, 120s, 300s},
              .now = now}) {
  connect(&app, &AppController::accountEnding, this, [this] { m_load.reset(); });
}

QCoro::Task<AccountSubscription> SubscriptionSnapshotState::load(SnapshotLoadOptions options) {
  const auto session = m_state.sessionProvider.read();
  if (!session || m_state.offlineModeProvider.read()) throw SupersededRequest();
  const auto request = [=, this](Wanted wanted) { return m_summary.load(session, wanted, options.budget); };
  co_return co_await m_load.run(request, options.stillWanted, options.force);
}
