#pragma once

#include "records/view_states.h"
#include "remote_control.h"
#include "waiting.h"

struct AppState;
class SystemActionNotifier;
class ToastHost;

// One entry of a menu; without a label it is a line between others.
struct TrayItem {
  QString label = {};
  std::function<void()> action = {};
  std::optional<bool> checked = {};  // none: it can't be ticked
  QList<TrayItem> items = {};        // of a menu behind it
};

// What the menu of the tray icon offers. It is asked for whenever the menu opens, so it always tells how things stand.
class TrayMenu {
 public:
  TrayMenu(AppState &state, SystemActionNotifier &system, ToastHost &toasts, RemoteControl program)
      : m_state(state), m_system(system), m_toasts(toasts), m_program(std::move(program)) {}

  QList<TrayItem> items() const;

 private:
  QList<TrayItem> modes(const TrayState &state) const;
  QList<TrayItem> groups(const TrayState &state) const;
  QList<TrayItem> connectionSwitches(const TrayState &state) const;
  void toggleTitle() const;
  QCoro::Task<> toggleLaunchAtLogin() const;

  AppState &m_state;
  SystemActionNotifier &m_system;
  ToastHost &m_toasts;
  const RemoteControl m_program;
  Existence m_exists;
};
