#include "plan_reminder.h"

#include <cmath>

#include "account_keys.h"
#include "app_log.h"
#include "app_state.h"
#include "dialogs.h"
#include "display_text.h"
#include "failure_type.h"
#include "preferences.h"
#include "subscription_snapshot_state.h"
#include "window_activity.h"

using namespace std::chrono_literals;
using std::chrono::days;

constexpr qint64 gigabyte = 1 << 30;

std::optional<SubscriptionReminderFlags> evaluateSubscriptionReminder(const AccountSubscription &plan, Moment now) {
  const std::optional<Moment> expiry = expiryTime(plan), reset = nextResetTime(plan);
  const qint64 left = remainingBytes(plan);
  if (left == 0 || plan.upload < 0 || plan.download < 0 || (expiry && *expiry <= now)) return {};
  const bool isLow = left < 10 * gigabyte;
  // Who gets new traffic within a week, or needs another plan before, isn't reminded of what is left.
  const bool lastsLong = !plan.expiredAt || (reset > now + days(7) && reset <= expiry);
  const SubscriptionReminderFlags flags{.lowTraffic = isLow && lastsLong,
                                        .expiringSoon = expiry && *expiry - now < days(3)};
  return flags == SubscriptionReminderFlags() ? std::nullopt : std::optional(flags);
}

QString remainingGigabytesText(qint64 bytes) {
  const double gigabytes = double(bytes) / gigabyte;
  if (bytes > 0 && gigabytes < 0.01) return "<0.01";
  const int decimals = gigabytes < 1 ? 2 : 1;
  const double unit = std::pow(10, decimals);
  return QString::number(std::floor(gigabytes * unit) / unit, 'f', decimals);
}

PlanReminder::PlanReminder(const Services &services, SubscriptionSnapshotState &snapshots, Clock clock)
    : m_services(services), m_snapshots(snapshots), m_clock(std::move(clock)) {
  // Not the session: each refresh of the account makes a new one.
  services.state.ruleAccountKeyProvider.listen(this, [this](const auto &, const auto &) { begin(); });
  services.state.offlineModeProvider.listen(this, [this](bool, bool) { begin(); });
  services.window.shownProvider.follow(this, [this](bool) { begin(); });
  services.state.accountSubscriptionProvider.listen(this, [this](const auto &, const auto &plan) {
    const bool isRenewed = plan && remainingBytes(*plan) > 0 && !evaluateSubscriptionReminder(*plan, m_clock());
    if (m_open && isRenewed) m_open->withdraw();
  });
  connect(&services.dialogs, &Dialogs::isOpenChanged, this, &PlanReminder::tellIfDue);
}

void PlanReminder::begin() {
  end();
  const AppState &state = m_services.state;
  if (m_services.window.shownProvider.read() && state.sessionProvider.read() && !state.offlineModeProvider.read())
    detach(check(m_checks.begin()));
}

void PlanReminder::end() {
  m_checks.begin();
  m_isDue = false;
  if (m_open) m_open->withdraw();
}

QString PlanReminder::preferenceKey() const {
  const AppState &state = m_services.state;
  const AccountSubscription plan = state.accountSubscriptionProvider.read().value_or(AccountSubscription());
  const auto account =
      deriveReminderAccountKey(plan.email.value_or(QString()), state.ruleAccountKeyProvider.read().value_or(QString()),
                               plan.uuid.value_or(QString()));
  return account ? reminderDisabledKey(*account) : QString();
}

bool PlanReminder::isWanted(const QString &key) const {
  return !key.isEmpty() && !m_silenced.contains(key) && m_services.preferences.read<bool>(key) != true;
}

QCoro::Task<> PlanReminder::check(Wanted wanted) {
  const auto isDue = co_await whileWanted(wanted, outcomeOf(refreshPlan(wanted)));
  if (isDue.failure) {
    if (!failureAs<SupersededRequest>(isDue.failure))
      diagEvent("subscription.entry_reminder.check_failed", {{"error_type", failureType(isDue.failure)}});
    co_return;
  }
  m_isDue = *isDue.value;
  tellIfDue();
}

// Tells whether the account wants to be reminded.
QCoro::Task<bool> PlanReminder::refreshPlan(Wanted wanted) {
  if (!isWanted(preferenceKey())) co_return false;
  const AppState &state = m_services.state;
  const auto session = state.sessionProvider.read();
  const auto known = state.accountSubscriptionProvider.read();
  const AccountSubscription plan =
      co_await whileWanted(wanted, m_snapshots.load({.stillWanted = wanted, .budget = TimeBudget(8s, 4s)}));
  const auto nameIn = [](const AccountSubscription &plan) {
    return plan.email.value_or(QString()).trimmed().toLower();
  };
  const QString theirs = nameIn(plan), ours = nameIn(session->subscription);
  if (!theirs.isEmpty() && !ours.isEmpty() && theirs != ours) co_return false;
  if (state.accountSubscriptionProvider.read() == known) m_services.app.publishSubscription(session, plan);
  co_return true;
}

void PlanReminder::tellIfDue() {
  if (!m_isDue || m_services.dialogs.isOpen()) return;
  m_isDue = false;
  if (m_clock() - m_reminded.value(preferenceKey()) < days(1)) return;
  const auto &plan = m_services.state.accountSubscriptionProvider.read();
  if (const auto flags = plan ? evaluateSubscriptionReminder(*plan, m_clock()) : std::nullopt) detach(tell(*flags));
}

QStringList PlanReminder::linesFor(SubscriptionReminderFlags flags) const {
  const AccountSubscription plan = *m_services.state.accountSubscriptionProvider.read();
  const std::optional<Moment> expiry = expiryTime(plan), reset = nextResetTime(plan);
  QStringList lines{qtTrId("subscriptionEntryReminderRemaining").arg(remainingGigabytesText(remainingBytes(plan)))};
  if (flags.lowTraffic) lines << qtTrId("subscriptionEntryReminderLowTraffic");
  if (flags.expiringSoon) {
    const QDateTime end = QDateTime::fromSecsSinceEpoch(*plan.expiredAt);
    lines << qtTrId("subscriptionEntryReminderExpiring").arg(shortTimeText(end));
  }
  if (expiry && reset > m_clock() && reset <= expiry) lines << nextResetText(*reset, m_clock());
  return lines;
}

QCoro::Task<> PlanReminder::tell(SubscriptionReminderFlags flags) {
  const QString key = preferenceKey();
  m_open = m_services.dialogs.open("Tarsil/Commerce/PlanReminderDialog.qml", {{"lines", linesFor(flags)}});
  m_reminded[key] = m_clock();
  const QVariant silence = co_await whileWanted(m_exists, m_open->answered());
  if (!silence.toBool()) co_return;
  m_silenced.insert(key);
  const auto kept = co_await outcomeOf(m_services.preferences.write(key, true));
  if (kept.failure)
    diagEvent("subscription.entry_reminder.presentation_failed", {{"error_type", failureType(kept.failure)}});
}
