#pragma once

#include <QString>

#include "clock.h"

struct AccountSubscription;

using Moment = std::chrono::system_clock::time_point;

// When the plan's traffic begins anew.
std::optional<Moment> nextResetTime(const AccountSubscription &subscription);

// "Next traffic reset in 3 days 4 hours"
QString nextResetText(Moment reset, Moment now);

// When the next thing changes that is told of a plan: its end, the week before it, the days and hours until its reset.
Moment nextPlanChange(const std::optional<AccountSubscription> &subscription, Moment now);
