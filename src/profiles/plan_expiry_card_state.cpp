#include "plan_expiry_card_state.h"

#include <QGuiApplication>

#include "records/account.h"

PlanExpiryCardState::PlanExpiryCardState(const Provider<std::optional<AccountSubscription>> &subscription, Clock clock)
    : m_subscription(subscription), m_clock(std::move(clock)) {
  m_timer.setSingleShot(true);
  m_timer.setTimerType(Qt::PreciseTimer);
  connect(&m_timer, &QTimer::timeout, this, &PlanExpiryCardState::tell);
  if (const auto *app = qobject_cast<QGuiApplication *>(QCoreApplication::instance()))
    connect(app, &QGuiApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
      if (state == Qt::ApplicationActive) tell();
    });
  subscription.follow(this, [this](const auto &) { reschedule(); });
}

void PlanExpiryCardState::reschedule() {
  const Moment now = m_clock();
  // Never early, or the same moment would lie ahead once more.
  m_timer.start(std::chrono::ceil<std::chrono::milliseconds>(nextPlanChange(m_subscription.read(), now) - now));
}

void PlanExpiryCardState::tell() {
  emit changed();
  reschedule();
}
