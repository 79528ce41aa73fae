#pragma once

#include <QTimer>

#include "provider.h"
#include "subscription_status.h"

// The clock of whatever shows a plan: tells when its figures may have changed.
class PlanExpiryCardState : public QObject {
  Q_OBJECT
 public:
  PlanExpiryCardState(const Provider<std::optional<AccountSubscription>> &subscription, Clock clock);

 signals:
  void changed();

 private:
  void reschedule();
  void tell();

  const Provider<std::optional<AccountSubscription>> &m_subscription;
  const Clock m_clock;
  QTimer m_timer;
};
