#pragma once

#include "app_controller.h"
#include "subscription_summary.h"

struct SnapshotLoadOptions {
  bool force = false;  // neither a fresh value will do nor a recent failure
  Wanted stillWanted = {};
  TimeBudget budget = TimeBudget();
};

// The traffic and expiry of the account that is signed in. All views that want them share one request, and none gets
// those of another account: whatever comes for a session that ended meanwhile is dropped.
//
//   const auto subscription = co_await m_snapshots.load({.stillWanted = stillOnPage});
class SubscriptionSnapshotState : public QObject {
 public:
  SubscriptionSnapshotState(SubscriptionSummary &summary, LiveState &state, AppController &app,
                            Clock now = &std::chrono::system_clock::now);

  // Throws SupersededRequest if nobody is signed in, in offline mode, and as soon as another account is.
  QCoro::Task<AccountSubscription> load(SnapshotLoadOptions options = {});

  // Serves what the sign-in just told, for a while.
  void seed(const AccountSubscription &subscription) { m_load.keep(subscription); }

 private:
  SubscriptionSummary &m_summary;
  LiveState &m_state;
  SharedTask<AccountSubscription> m_load;
};
