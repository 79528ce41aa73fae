#pragma once

#include <QQmlEngine>

#include "busy_mark.h"
#include "enum_text.h"
#include "plan.h"
#include "plan_expiry_card_state.h"
#include "plan_order.h"
#include "services.h"

class PlanCatalog;

// What can be done about the account's plan while it needs something: each action leads to a purchase, or to the store.
class SubscriptionActions : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(QStringList actions READ actions NOTIFY changed)  // "renew", "upgrade" and "reset", in this order
  Q_PROPERTY(QString running READ running NOTIFY changed)      // one of them, or none
  // When the traffic begins anew by itself, for who wants to pay for that.
  Q_PROPERTY(QString resetSchedule READ resetSchedule NOTIFY changed)
  Q_PROPERTY(bool resetsBeforeEnd READ resetsBeforeEnd NOTIFY changed)

 public:
  SubscriptionActions(const Services &services, PlanCatalog &plans, OpenPlanOrder openPlanOrder, Clock clock);

  QStringList actions() const;
  QString running() const { return m_running ? nameOf(m_latest) : QString(); }
  QString resetSchedule() const;
  bool resetsBeforeEnd() const;

  Q_INVOKABLE void run(const QString &action);
  Q_INVOKABLE void openPlans();

 signals:
  void changed();
  void plansOpened();

 private:
  const std::optional<AccountSubscription> &subscription() const;
  bool isAvailable(SubscriptionPlanAction action) const;
  QCoro::Task<> runAction(SubscriptionPlanAction action);
  QCoro::Task<> perform(SubscriptionPlanAction action, Wanted isSameAccount);
  QCoro::Task<> upgrade(Wanted isSameAccount);
  QCoro::Task<bool> confirmReset();
  QCoro::Task<std::optional<Plan>> findPlan();
  // Empty, after the user was told, if the operator doesn't sell one.
  QString resetPeriodOf(const Plan &plan);
  QCoro::Task<QString> chooseRenewal(Plan plan);

  const Services m_services;
  PlanCatalog &m_plans;
  const OpenPlanOrder m_openPlanOrder;
  const Clock m_clock;
  PlanExpiryCardState m_time;
  SubscriptionPlanAction m_latest = {};
  BusyMark m_running;
  Existence m_exists;
};
