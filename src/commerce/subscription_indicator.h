#pragma once

#include "busy_mark.h"
#include "subscription_actions.h"

// The bell in the headers: whether the plan is in order, and why not.
class SubscriptionIndicator : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(SubscriptionActions *plan READ plan CONSTANT)
  Q_PROPERTY(bool warning READ warning NOTIFY changed)
  Q_PROPERTY(QVariantList reasons READ reasons NOTIFY changed)  // each with: icon, text
  Q_PROPERTY(bool opened READ opened NOTIFY changed)

 public:
  SubscriptionIndicator(const Services &services, SubscriptionActions &plan, Clock clock);

  SubscriptionActions *plan() const { return &m_plan; }
  bool warning() const { return status().isWarning(); }
  QVariantList reasons() const;
  bool opened() const { return m_opened; }

  // Tells them, with what can be done.
  Q_INVOKABLE void open();

 signals:
  void changed();

 private:
  SubscriptionStatus status() const;
  QCoro::Task<> show();

  const Services m_services;
  SubscriptionActions &m_plan;
  const Clock m_clock;
  BusyMark m_opened{[this] { emit changed(); }};
  Existence m_exists;
};
