#pragma once

#include <QQmlEngine>

#include "app_state.h"
#include "busy_mark.h"
#include "proxy_failure.h"
#include "view_update.h"

class ForegroundActionQueue;
class ProxiesControllers;
class SetupActionController;

// The connection as both dashboards show it: whether it runs, by which node, and how fast.
class DashboardController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool started READ started NOTIFY changed)
  Q_PROPERTY(bool pending READ pending NOTIFY changed)  // a press takes the request back
  Q_PROPERTY(bool suspended READ suspended NOTIFY changed)
  Q_PROPERTY(bool hasProfile READ hasProfile NOTIFY changed)
  Q_PROPERTY(bool connectable READ connectable NOTIFY changed)  // there is a profile, or an account to get one for
  Q_PROPERTY(QString bypass READ bypass NOTIFY changed)  // why the computer's traffic doesn't take it, if it doesn't
  Q_PROPERTY(QString status READ status NOTIFY changed)  // the id of a text
  Q_PROPERTY(bool loading READ loading NOTIFY changed)   // the subscription
  Q_PROPERTY(QString runningTime READ runningTime NOTIFY secondPassed)

  Q_PROPERTY(QString node READ node NOTIFY changed)
  Q_PROPERTY(QString flag READ flag NOTIFY changed)
  Q_PROPERTY(QVariant nodeOnline READ nodeOnline NOTIFY changed)  // undefined while nobody knows
  // Milliseconds: null without a test, 0 while one runs, below 0 after a failed one.
  Q_PROPERTY(QVariant latency READ latency NOTIFY changed)
  Q_PROPERTY(LatencyGrade latencyGrade READ latencyGrade NOTIFY changed)
  Q_PROPERTY(QString latencyText READ latencyText NOTIFY changed)
  Q_PROPERTY(bool testable READ testable NOTIFY changed)
  Q_PROPERTY(bool testing READ testing NOTIFY changed)

  // { value, unit, history }: of the last second, and of those before it.
  Q_PROPERTY(QVariantMap download READ download NOTIFY secondPassed)
  Q_PROPERTY(QVariantMap upload READ upload NOTIFY secondPassed)

 public:
  enum class LatencyGrade { untested, failed, fast, fair, slow };
  Q_ENUM(LatencyGrade)

  // The last two tell whether the connection runs without the computer's traffic, and who has taken that.
  DashboardController(AppState &state, SetupActionController &connection, ProxiesControllers &proxies,
                      const ForegroundActionQueue &foreground, Computed<bool> &systemProxyPending,
                      Computed<std::optional<DesktopProxyFailureKind>> &systemProxyObstacle);

  bool started() const { return m_state.isStartProvider.read() && !m_systemProxyPending.read(); }
  bool pending() const { return m_state.connectionPendingProvider.read() || m_systemProxyPending.read(); }
  bool suspended() const { return pending() && m_state.suspendProvider.read(); }
  bool hasProfile() const { return m_state.currentProfileProvider.read().has_value(); }
  bool connectable() const { return hasProfile() || m_state.sessionProvider.read(); }
  bool loading() const { return m_state.loadingProvider(LoadingTag::subscriptionProfile).read(); }
  QString bypass() const;
  QString status() const;
  QString runningTime() const;

  QString node() const;
  QString flag() const;
  QVariant nodeOnline() const;
  QVariant latency() const;
  LatencyGrade latencyGrade() const;
  QString latencyText() const;
  bool testable() const;
  bool testing() const { return m_testing; }

  QVariantMap download() const { return rateOf(&Traffic::down); }
  QVariantMap upload() const { return rateOf(&Traffic::up); }

  Q_INVOKABLE void toggleConnection();
  Q_INVOKABLE void chooseNode();
  Q_INVOKABLE void testLatency();

 signals:
  void changed();
  void secondPassed();

 private:
  SelectedProxyState used() const;
  std::optional<int> delay() const;
  QCoro::Task<> runLatencyTest();
  QVariantMap rateOf(double Traffic::*direction) const;

  AppState &m_state;
  SetupActionController &m_connection;
  ProxiesControllers &m_proxies;
  const ForegroundActionQueue &m_foreground;
  Computed<bool> &m_systemProxyPending;
  Computed<std::optional<DesktopProxyFailureKind>> &m_systemProxyObstacle;
  // A test of the whole group brings a change for each of its nodes.
  ViewUpdate m_update{[] { return true; }, [this] { emit changed(); }};
  BusyMark m_testing{[this] { emit changed(); }};
  Existence m_exists;
};
