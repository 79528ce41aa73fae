#include "hot_keys.h"

#include "app_state.h"
#include "records/settings.h"

#include "failure_type.h"
#include "system_action_notifier.h"

HotKeys::HotKeys(AppState &state, SystemActionNotifier &system, RemoteControl program,
                 std::unique_ptr<SystemHotKeys> keys)
    : m_system(system), m_program(std::move(program)), m_keys(std::move(keys)) {
  state.hotKeyActionsProvider.follow(this, [this](const QList<HotKeyAction> &actions) { updateHotKeys(actions); });
}

// A key that the system refuses keeps none of the others away.
void HotKeys::updateHotKeys(const QList<HotKeyAction> &actions) {
  m_keys->removeAll();
  for (const HotKeyAction &action : actions) {
    if (!action.key || action.modifiers.isEmpty()) continue;
    try {
      m_keys->add(action, [this, does = action.action] { dispatchHotAction(does); });
    } catch (const std::exception &failure) {
      appLog(QStringLiteral("hot key for %1 refused: %2").arg(nameOf(action.action), failure.what()),
             LogLevel::warning);
    }
  }
}

void HotKeys::dispatchHotAction(HotAction action) {
  switch (action) {
    case HotAction::start:
      return m_program.toggleConnection();
    case HotAction::view:
      return m_program.toggleWindow();
    case HotAction::mode:
      return cycleOutboundMode();
    case HotAction::proxy:
      return m_system.toggleSystemProxy();
    case HotAction::tun:
      return m_system.toggleTun();
  }
}

void HotKeys::cycleOutboundMode() {
  const QList<Mode> modes{Mode::rule, Mode::global, Mode::direct};
  const qsizetype present = modes.indexOf(m_program.wantedMode());
  m_program.switchMode(modes[(present + 1) % modes.size()]);
}
