#pragma once

#include <QQmlEngine>

#include "app_state.h"
#include "busy_mark.h"

class ToastHost;

// What is left of the traffic of the account's plan, and whether others are offered.
class PlanController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool signedIn READ signedIn NOTIFY changed)
  Q_PROPERTY(QStringList amounts READ amounts NOTIFY changed)  // used, remaining and in all
  Q_PROPERTY(bool hasTraffic READ hasTraffic NOTIFY changed)
  Q_PROPERTY(double usage READ usage NOTIFY changed)  // from 0 to 1
  Q_PROPERTY(bool refreshable READ refreshable NOTIFY changed)
  Q_PROPERTY(bool refreshing READ refreshing NOTIFY changed)
  Q_PROPERTY(bool offersPlans READ offersPlans CONSTANT)

 public:
  // Loads the subscription anew; tells whether that worked.
  using Refresh = std::function<QCoro::Task<bool>()>;

  PlanController(AppState &state, ToastHost &toasts, Refresh refresh, std::function<bool()> offersPlans);

  bool signedIn() const { return subscription().has_value(); }
  QStringList amounts() const;
  bool hasTraffic() const { return signedIn() && subscription()->transferEnable > 0; }
  double usage() const;
  bool refreshable() const;
  bool refreshing() const { return m_refreshing; }
  bool offersPlans() const { return m_offersPlans(); }

  Q_INVOKABLE void refresh();

 signals:
  void changed();

 private:
  const std::optional<AccountSubscription> &subscription() const { return m_state.accountSubscriptionProvider.read(); }
  QCoro::Task<> runRefresh();

  AppState &m_state;
  ToastHost &m_toasts;
  const Refresh m_refresh;
  const std::function<bool()> m_offersPlans;
  BusyMark m_refreshing{[this] { emit changed(); }};
  Existence m_exists;
};

// "12.3 GB", and from 100 on "150 GB".
QString gigabytesText(double bytes);
