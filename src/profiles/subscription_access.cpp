#include "subscription_access.h"

#include "api_replies.h"

SubscriptionAccess evaluateSubscriptionAccess(const AccountSubscription &subscription, qint64 now) {
  const Json raw = subscription.extra.value.is_object() ? subscription.extra.value : Json::object();
  const auto member = [&](const char *key) { return raw.value(key, Json()); };
  const auto number = [&](const char *key) { return parseLooseIntOrText(member(key)); };
  const auto isUnreadable = [&](const char *key) { return !member(key).is_null() && !number(key); };
  const auto isNull = [&](const char *key) { return raw.contains(key) && member(key).is_null(); };

  if (isUnreadable("plan_id") || (!member("plan").is_null() && !member("plan").is_object()))
    return SubscriptionAccess::unknown;
  const AccountPlan plan = subscription.plan.value_or(AccountPlan());
  const bool hasPlan = subscription.planId > 0 || number("plan_id") > 0 || plan.id > 0 ||
                       !plan.name.value_or(QString()).trimmed().isEmpty();

  const std::optional<qint64> end = number("expired_at");
  if ((subscription.expiredAt && *subscription.expiredAt <= now) || (hasPlan && end && *end < 1))
    return SubscriptionAccess::expired;
  if (isUnreadable("expired_at")) return SubscriptionAccess::unknown;
  if (!hasPlan && (isNull("plan_id") || isNull("plan")) && number("transfer_enable") == 0 &&
      subscription.transferEnable == 0)
    return SubscriptionAccess::notPurchased;
  if (subscription.transferEnable > 0 && (subscription.expiredAt || raw.contains("expired_at")))
    return SubscriptionAccess::available;
  return SubscriptionAccess::unknown;
}
