#include "subscription_indicator.h"

#include "app_state.h"
#include "dialogs.h"
#include "display_text.h"

SubscriptionIndicator::SubscriptionIndicator(const Services &services, SubscriptionActions &plan, Clock clock)
    : m_services(services), m_plan(plan), m_clock(std::move(clock)) {
  connect(&plan, &SubscriptionActions::changed, this, &SubscriptionIndicator::changed);
}

SubscriptionStatus SubscriptionIndicator::status() const {
  return evaluateSubscriptionStatus(m_services.state.accountSubscriptionProvider.read(), m_clock());
}

QVariantList SubscriptionIndicator::reasons() const {
  if (!warning()) return {QVariantMap{{"icon", "verified"}, {"text", qtTrId("subscriptionStatusNormalMessage")}}};
  const AccountSubscription plan = *m_services.state.accountSubscriptionProvider.read();
  const QString end = shortDateText(QDateTime::fromSecsSinceEpoch(plan.expiredAt.value_or(0)).date());
  const double gigabytes = double(remainingBytes(plan)) / (1 << 30);
  QVariantList reasons;
  const auto tell = [&](const char *icon, const QString &text) {
    reasons << QVariantMap{{"icon", icon}, {"text", text}};
  };
  if (status().lowTraffic)
    tell("data_usage",
         qtTrId("subscriptionLowTrafficWarning").arg(QString::number(gigabytes, 'f', gigabytes < 1 ? 2 : 1)));
  if (status().expired) tell("event_busy", qtTrId("subscriptionExpiredWarning").arg(end));
  if (status().expiringSoon) tell("event", qtTrId("subscriptionExpiringWarning").arg(end));
  return reasons;
}

void SubscriptionIndicator::open() {
  if (!m_opened) detach(show());
}

QCoro::Task<> SubscriptionIndicator::show() {
  const QVariantMap properties{{"indicator", QVariant::fromValue(this)}};
  co_await m_opened.during(m_exists,
                           m_services.dialogs.show("Tarsil/Commerce/SubscriptionStatusDialog.qml", properties));
}
