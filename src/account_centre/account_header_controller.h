#pragma once

#include <QQmlEngine>

#include "busy_mark.h"
#include "plan_expiry_card_state.h"
#include "services.h"

// Who is signed in, with which plan; and the way out.
class AccountHeaderController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(QString email READ email NOTIFY changed)
  Q_PROPERTY(QString plan READ plan NOTIFY changed)     // with its end
  Q_PROPERTY(QString reset READ reset NOTIFY changed)   // of its traffic; empty if there is none
  Q_PROPERTY(bool leaving READ leaving NOTIFY changed)  // which may take some seconds

 public:
  struct Surroundings {
    std::function<QCoro::Task<>()> logout = {};
    std::function<QCoro::Task<bool>()> refreshSubscription = {};
  };
  AccountHeaderController(const Services &services, Clock clock, Surroundings surroundings);

  QString email() const;
  QString plan() const;
  QString reset() const;
  bool leaving() const { return m_leaving; }

  // Both ask first. The other is for who wants to log in again, since the backend has ended his session.
  Q_INVOKABLE void confirmLogout();
  void confirmNewLogin();

 signals:
  void changed();

 private:
  std::optional<Moment> nextReset() const;
  QCoro::Task<> refresh();
  QCoro::Task<> refreshIfDue();
  QCoro::Task<> runLogout(bool toLogInAgain);

  const Services m_services;
  const AppState &m_state = m_services.state;
  const Clock m_clock;
  const Surroundings m_surroundings;
  PlanExpiryCardState m_time;
  Moment m_lastLook = m_clock();
  BusyMark m_asking;
  BusyMark m_leaving{[this] { emit changed(); }};
  Existence m_exists;
};
