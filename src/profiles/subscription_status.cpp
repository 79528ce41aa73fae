#include "subscription_status.h"

#include "records/account.h"

using namespace std::chrono_literals;
using std::chrono::days;

static std::optional<Moment> momentOf(std::optional<qint64> seconds) {
  return seconds ? std::optional(Moment(std::chrono::seconds(*seconds))) : std::nullopt;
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
