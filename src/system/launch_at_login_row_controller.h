#pragma once

#include <QQmlEngine>

#include "busy_mark.h"
#include "system_action_notifier.h"

struct AppState;

// The switch for launch at login. It shows what the system really has, and stays where it was when a change fails.
class LaunchAtLoginRowController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool launches READ launches NOTIFY changed)
  Q_PROPERTY(bool reading READ reading NOTIFY changed)
  Q_PROPERTY(bool applying READ applying NOTIFY changed)
  Q_PROPERTY(bool blocked MEMBER m_blocked NOTIFY changed)  // until the system's setting can be read again
  Q_PROPERTY(QString error READ error NOTIFY changed)

 public:
  LaunchAtLoginRowController(AppState &state, SystemActionNotifier &system);

  bool launches() const;
  bool reading() const { return m_reading; }
  bool applying() const { return m_applying; }
  QString error() const;

  Q_INVOKABLE void refresh();
  Q_INVOKABLE void toggle(bool enabled);

 signals:
  void changed();

 private:
  QCoro::Task<> read();
  QCoro::Task<> apply(bool enabled);

  AppState &m_state;
  SystemActionNotifier &m_system;
  BusyMark m_reading{[this] { emit changed(); }};
  BusyMark m_applying{[this] { emit changed(); }};
  bool m_blocked = false;
  QString m_errorCode;
  Existence m_exists;
};
