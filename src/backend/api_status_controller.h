#pragma once

#include <QQmlEngine>
#include <QSet>
#include <QTimer>

#include "api_check.h"
#include "busy_mark.h"

class Dialogs;
class ToastHost;

// Whether the servers for the login answer: for the button that shows it in short and the dialog that tells more.
class ApiStatusController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  // A button is on the screen. Only then it is checked.
  Q_PROPERTY(bool shown READ shown WRITE setShown NOTIFY changed)
  Q_PROPERTY(bool checking READ checking NOTIFY changed)
  Q_PROPERTY(ApiHealthLevel level READ level NOTIFY changed)
  Q_PROPERTY(int percent READ percent NOTIFY changed)
  Q_PROPERTY(int reachableCount READ reachableCount NOTIFY changed)
  Q_PROPERTY(int endpointCount READ endpointCount NOTIFY changed)
  // Of each endpoint: reachable, latency in ms, reason, testing.
  Q_PROPERTY(QVariantList endpoints READ endpoints NOTIFY changed)
  Q_PROPERTY(QString failure READ failure NOTIFY changed)  // why there is no endpoint to show
  Q_PROPERTY(bool exporting READ exporting NOTIFY changed)

 public:
  enum class ApiHealthLevel { healthy, warning, critical, unavailable };
  Q_ENUM(ApiHealthLevel)

  // Tells whether the user saved the logs.
  using ExportLogs = std::function<QCoro::Task<bool>()>;

  ApiStatusController(ApiCheck &check, ForegroundActionQueue &queue, Dialogs &dialogs, ToastHost &toasts,
                      ExportLogs exportLogs);

  bool shown() const { return m_shown; }
  void setShown(bool shown);
  bool checking() const { return m_checking; }
  ApiHealthLevel level() const;
  int percent() const;
  int reachableCount() const { return m_result.reachableCount(); }
  int endpointCount() const { return m_result.results.size(); }
  QVariantList endpoints() const;
  QString failure() const;
  bool exporting() const { return m_exporting; }

  // With what is known, or after a failed login with a new test of everything.
  Q_INVOKABLE void openDialog(bool testAgain = false);

  Q_INVOKABLE void testAll();
  Q_INVOKABLE void testEndpoint(int index);
  Q_INVOKABLE void exportLogs();

 signals:
  void changed();

 private:
  void checkIfShown();
  QCoro::Task<> check(bool force);
  QCoro::Task<> test(int index);
  QCoro::Task<> runExport();

  ApiCheck &m_check;
  ForegroundActionQueue &m_queue;
  Dialogs &m_dialogs;
  ToastHost &m_toasts;
  ExportLogs m_exportLogs;

  bool m_shown = false;
  bool m_checking = false;
  bool m_forced = false;  // somebody asked for the running check
  int m_checkCount = 0;   // that ended
  BusyMark m_exporting{[this] { emit changed(); }};
  RemoteConfigCheckResult m_result;
  QSet<int> m_testing;  // places of the endpoints
  QTimer m_again;       // while none answers
  StillWanted m_checks;
  Existence m_exists;
};
