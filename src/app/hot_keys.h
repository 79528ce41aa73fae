#pragma once

#include "remote_control.h"

struct AppState;
enum class HotAction;
struct HotKeyAction;
class SystemActionNotifier;

// The system's part of the hot keys.
class SystemHotKeys {
 public:
  virtual ~SystemHotKeys() = default;
  // From now on the function is called at each press, whatever program has the focus. Throws if the system refuses.
  virtual void add(const HotKeyAction &key, std::function<void()> pressed) = 0;
  virtual void removeAll() = 0;
};

// Keys that reach the program whatever has the focus, as the settings name them.
class HotKeys : public QObject {
  Q_OBJECT
 public:
  HotKeys(AppState &state, SystemActionNotifier &system, RemoteControl program, std::unique_ptr<SystemHotKeys> keys);

 private:
  void updateHotKeys(const QList<HotKeyAction> &actions);
  void dispatchHotAction(HotAction action);
  void cycleOutboundMode();

  SystemActionNotifier &m_system;
  const RemoteControl m_program;
  const std::unique_ptr<SystemHotKeys> m_keys;
};
