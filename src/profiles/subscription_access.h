#pragma once

#include "records/account.h"

enum class SubscriptionAccess { available, expired, notPurchased, unknown };

// Whether the account's plan lets it have nodes. What the backend leaves open is unknown, and worth a try.
SubscriptionAccess evaluateSubscriptionAccess(const AccountSubscription &subscription, qint64 now);  // in Unix seconds
