#pragma once

#include "connection_control.h"
#include "dialogs.h"
#include "preference_store.h"
#include "proxy_failure.h"

struct AppState;

enum class DesktopProxyFailureChoice { retry, changePort, logs };

// Tells the user why the traffic can't be sent through the program, and does what he chooses: try again, perhaps on
// another port, or export the logs.
class DesktopProxyActionNotifier : public QObject {
  Q_OBJECT
 public:
  struct Actions {
    ConnectionControl connection;
    std::function<QCoro::Task<SystemProxyOperationResult>(Wanted wanted)> cleanUpProxy;  // back to the user's settings
    std::function<QCoro::Task<bool>()> exportDiagnostics;
  };

  DesktopProxyActionNotifier(AppState &state, PreferenceStore &store, Dialogs &dialogs, Actions actions);

  // Ends when the choice has been carried out. A second failure while one is on the screen isn't shown.
  QCoro::Task<> showFailure(DesktopProxyFailure failure);
  // Something else has to be told that weighs more.
  void dismiss();

 signals:
  void shown();  // also where nobody sees the window

 private:
  struct Choice {
    DesktopProxyFailureChoice remedy;
    std::optional<int> newPort;
  };

  QCoro::Task<std::optional<Choice>> chooseRemedy(DesktopProxyFailure failure, Wanted wanted);
  QCoro::Task<QVariant> present(QString dialog, QVariantMap properties);
  QCoro::Task<> carryOut(Choice choice);
  // Connects anew, on another port if one is given.
  QCoro::Task<> retryConnection(std::optional<int> newPort);
  QCoro::Task<> prepareRetry(QCoro::Task<> stopping, std::optional<int> newPort, Wanted situation);

  // What is wrong with a port that the user typed; empty if nothing is.
  QString portError(const QString &text) const;

  // True while nobody has asked for another connection, and profile and port are the same.
  Wanted presentSituation() const;
  int port() const;

  AppState &m_state;
  PreferenceStore &m_store;
  Dialogs &m_dialogs;
  Actions m_actions;
  bool m_isOpen = false;
  QPointer<ViewRequest> m_dialog;  // on the screen; it goes by itself when the situation changes
  Existence m_exists;
};
