#pragma once

#include <QQmlEngine>

#include "system_action_notifier.h"

struct AppState;

// The switch for launch at login. It shows what the system really has, and stays where it was when a change fails.
class LaunchAtLoginRowController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool launches READ launches NOTIFY changed)
  Q_PROPERTY(bool reading MEMBER m_reading NOTIFY changed)
  Q_PROPERTY(bool applying MEMBER m_applying NOTIFY changed)
  Q_PROPERTY(bool blocked MEMBER m_blocked NOTIFY changed)  // until the system's setting can be read again
  Q_PROPERTY(QString error READ error NOTIFY changed)

 public:
  LaunchAtLoginRowController(AppState &state, SystemActionNotifier &system);

  bool launches() const;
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
  bool m_reading = false;
  bool m_applying = false;
  bool m_blocked = false;
  QString m_errorCode;
  Existence m_exists;
};
