#pragma once

#include <QList>
#include <QString>

#include "clock.h"

struct AccountSubscription;

using Moment = std::chrono::system_clock::time_point;

// What a plan's user should know. Without a plan nothing.
struct SubscriptionStatus {
  bool lowTraffic = false;    // less than 10 GB
  bool expiringSoon = false;  // within a week
  bool expired = false;

  bool isWarning() const { return lowTraffic || expiringSoon || expired; }
  bool operator==(const SubscriptionStatus &) const = default;
};

SubscriptionStatus evaluateSubscriptionStatus(const std::optional<AccountSubscription> &subscription, Moment now);

// What can be done about a plan, in the order in which it is offered.
enum class SubscriptionPlanAction { renew, upgrade, reset };

QList<SubscriptionPlanAction> availableSubscriptionActions(const std::optional<AccountSubscription> &subscription,
                                                           Moment now);

// One that has ended too.
bool hasPlan(const AccountSubscription &subscription);

// In bytes, and never less than none.
qint64 remainingBytes(const AccountSubscription &subscription);

// When the plan ends; none for one without an end.
std::optional<Moment> expiryTime(const AccountSubscription &subscription);

// When the plan's traffic begins anew.
std::optional<Moment> nextResetTime(const AccountSubscription &subscription);

// "Next traffic reset in 3 days 4 hours"
QString nextResetText(Moment reset, Moment now);

// When the next thing changes that is told of a plan: its end, the week before it, the days and hours until its reset.
Moment nextPlanChange(const std::optional<AccountSubscription> &subscription, Moment now);
