#pragma once

#include <QQmlEngine>

#include "busy_mark.h"

class AuthSessionController;
class Dialogs;
struct LiveState;

// Offline mode, wherever it is shown: whether it is on, and the ways in and out.
class OfflineModePanelController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool offline READ offline NOTIFY changed)
  Q_PROPERTY(bool busy READ busy NOTIFY changed)
  Q_PROPERTY(bool restoring READ restoring NOTIFY changed)

 public:
  OfflineModePanelController(const LiveState &state, AuthSessionController &session, Dialogs &dialogs);

  bool offline() const;
  bool busy() const { return m_enabling || m_restoring; }
  bool restoring() const { return m_restoring; }

  // Asks first.
  Q_INVOKABLE void toggleOfflineModeWithConfirm();
  Q_INVOKABLE void restoreOnline();

 signals:
  void changed();

 private:
  QCoro::Task<> askAndChange(bool enable);
  QCoro::Task<bool> confirmOffline();
  QCoro::Task<bool> confirmOnline();
  QCoro::Task<> change(bool enable);

  const LiveState &m_state;
  AuthSessionController &m_session;
  Dialogs &m_dialogs;
  BusyMark m_asking;
  BusyMark m_enabling{[this] { emit changed(); }};
  BusyMark m_restoring{[this] { emit changed(); }};
  Existence m_exists;
};
