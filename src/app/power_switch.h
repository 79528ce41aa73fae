#pragma once

#include <QQmlEngine>

#include "app_state.h"
#include "connection.h"

// The power button's state, and what a press does.
class PowerSwitch : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool connecting READ isConnecting NOTIFY changed FINAL)
  Q_PROPERTY(bool connected READ isConnected NOTIFY changed FINAL)

 public:
  PowerSwitch(const AppState &state, SetupActionController &connection) : m_state(state), m_connection(connection) {
    connect(&state.connectionPendingProvider, &AnyProvider::changed, this, &PowerSwitch::changed);
    connect(&state.isStartProvider, &AnyProvider::changed, this, &PowerSwitch::changed);
  }

  bool isConnecting() const { return m_state.connectionPendingProvider.read(); }
  bool isConnected() const { return !isConnecting() && m_state.isStartProvider.read(); }

  Q_INVOKABLE void toggle() { detach(m_connection.toggleConnection()); }

 signals:
  void changed();

 private:
  const AppState &m_state;
  SetupActionController &m_connection;
};
