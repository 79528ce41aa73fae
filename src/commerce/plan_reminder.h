#pragma once

#include <QPointer>
#include <QSet>

#include "services.h"
#include "subscription_status.h"
#include "waiting.h"

class SubscriptionSnapshotState;
class ViewRequest;

// Why somebody is reminded of his plan.
struct SubscriptionReminderFlags {
  bool lowTraffic = false;
  bool expiringSoon = false;  // within three days
  bool operator==(const SubscriptionReminderFlags &) const = default;
};

// None if there is nothing to be reminded of, or nothing left to lose.
std::optional<SubscriptionReminderFlags> evaluateSubscriptionReminder(const AccountSubscription &plan, Moment now);

// Reminds the user of a plan that is about to run out: after the sign-in, and when he comes back to the window, but
// not twice a day. It waits for other dialogs, and ends once he doesn't want it for this account.
class PlanReminder : public QObject {
  Q_OBJECT
 public:
  PlanReminder(const Services &services, SubscriptionSnapshotState &snapshots, Clock clock);

 private:
  void begin();
  void end();
  QString preferenceKey() const;  // of the account's choice; empty for nobody
  bool isWanted(const QString &key) const;
  QCoro::Task<> check(Wanted wanted);
  QCoro::Task<bool> refreshPlan(Wanted wanted);
  void tellIfDue();
  QCoro::Task<> tell(SubscriptionReminderFlags flags);
  QStringList linesFor(SubscriptionReminderFlags flags) const;

  const Services m_services;
  SubscriptionSnapshotState &m_snapshots;
  const Clock m_clock;
  QHash<QString, Moment> m_reminded;  // when last, by preferenceKey()
  QSet<QString> m_silenced;           // in this run, also if that couldn't be written down
  bool m_isDue = false;
  QPointer<ViewRequest> m_open;
  StillWanted m_checks;
  Existence m_exists;
};

// "9.9" of 9.96 gigabytes, "0.45" of 0.456: never more than there is.
QString remainingGigabytesText(qint64 bytes);
