#pragma once

#include <QQmlEngine>

#include "records/core_settings.h"
#include "waiting.h"

struct AppState;
class Dialogs;
class ModeSwitch;
class SystemActionNotifier;

// Which way the traffic takes, and the three presses that change it.
class ModeActions : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool rule READ rule NOTIFY changed)
  Q_PROPERTY(bool global READ global NOTIFY changed)
  Q_PROPERTY(bool tun READ tun NOTIFY changed)

 public:
  ModeActions(AppState &state, ModeSwitch &modes, SystemActionNotifier &system, Dialogs &dialogs);

  bool rule() const;
  bool global() const;
  bool tun() const;

  Q_INVOKABLE void selectRuleMode();
  // Asks first what the user may not expect. If he is signed out meanwhile, the question goes.
  Q_INVOKABLE void selectGlobalMode();
  Q_INVOKABLE void toggleTun();

 signals:
  void changed();

 private:
  QCoro::Task<> confirmGlobalMode();

  AppState &m_state;
  ModeSwitch &m_modes;
  SystemActionNotifier &m_system;
  Dialogs &m_dialogs;
  Existence m_exists;
};
