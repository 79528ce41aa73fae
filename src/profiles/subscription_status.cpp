#include "subscription_status.h"

#include "records/account.h"

using namespace std::chrono_literals;
using std::chrono::days;

constexpr qint64 gigabyte = 1 << 30;

// A moment counts nanoseconds and ends in the year 2262; some operators write 9999 for a plan without an end.
static std::optional<Moment> momentOf(std::optional<qint64> seconds) {
  constexpr qint64 last = 9'000'000'000;
  return seconds ? std::optional(Moment(std::chrono::seconds(std::clamp(*seconds, -last, last)))) : std::nullopt;
}

std::optional<Moment> expiryTime(const AccountSubscription &subscription) { return momentOf(subscription.expiredAt); }

qint64 remainingBytes(const AccountSubscription &subscription) {
  // As real numbers, since what the backend tells may be beyond all bounds.
  const double total = subscription.transferEnable, used = double(subscription.upload) + subscription.download;
  return qint64(std::clamp(total - used, 0.0, std::max(total, 0.0)));
}

SubscriptionStatus evaluateSubscriptionStatus(const std::optional<AccountSubscription> &subscription, Moment now) {
  if (!subscription) return {};
  const std::optional<Moment> expiry = expiryTime(*subscription);
  const bool expired = expiry && *expiry <= now;
  return {.lowTraffic = remainingBytes(*subscription) < 10 * gigabyte,
          .expiringSoon = expiry && !expired && *expiry - now < days(7),
          .expired = expired};
}

// Some backends tell only one of these.
bool hasPlan(const AccountSubscription &subscription) {
  const AccountPlan plan = subscription.plan.value_or(AccountPlan());
  return subscription.expiredAt || subscription.planId || plan.id || !plan.name.value_or(QString()).trimmed().isEmpty();
}

QList<SubscriptionPlanAction> availableSubscriptionActions(const std::optional<AccountSubscription> &subscription,
                                                           Moment now) {
  const auto [lowTraffic, expiringSoon, expired] = evaluateSubscriptionStatus(subscription, now);
  QList<SubscriptionPlanAction> actions;
  if (expiringSoon || expired) actions << SubscriptionPlanAction::renew;
  if (!lowTraffic || expired) return actions;
  if (subscription->expiredAt) actions << SubscriptionPlanAction::upgrade;
  if (hasPlan(*subscription)) actions << SubscriptionPlanAction::reset;
  return actions;
}

std::optional<Moment> nextResetTime(const AccountSubscription &subscription) {
  return subscription.nextResetAt > 0 ? momentOf(subscription.nextResetAt) : std::nullopt;
}

QString nextResetText(Moment reset, Moment now) {
  if (reset <= now) return qtTrId("planResetPending");
  const auto hours = std::chrono::floor<std::chrono::hours>(reset - now).count();
  return hours == 0 ? qtTrId("planResetWithinHour") : qtTrId("planResetRemaining").arg(hours / 24).arg(hours % 24);
}

Moment nextPlanChange(const std::optional<AccountSubscription> &subscription, Moment now) {
  QList<Moment> moments{now + 1min};
  const AccountSubscription plan = subscription.value_or(AccountSubscription());
  if (const auto expiry = momentOf(plan.expiredAt)) moments << *expiry << *expiry - days(7) + 1us;
  if (const auto reset = nextResetTime(plan); reset > now)
    moments << *reset << *reset - days(1) + 1us << *reset - std::chrono::ceil<days>(*reset - now) + days(1);
  moments.removeIf([=](Moment moment) { return moment <= now; });
  return std::ranges::min(moments);
}
