#include "core_cards_controller.h"

#include "connection.h"
#include "core_api.h"
#include "core_controllers.h"
#include "dialogs.h"
#include "guarded_call.h"
#include "memory_poller.h"
#include "toast_host.h"
#include "traffic_value.h"
#include "window_activity.h"

CoreCardsController::CoreCardsController(AppState &state, CoreControllers &core, const WindowActivity &window,
                                         Dialogs &dialogs, ToastHost &toasts)
    : m_state(state), m_core(core), m_window(window), m_dialogs(dialogs), m_toasts(toasts) {
  connect(&state.coreStatusProvider, &AnyProvider::changed, this, &CoreCardsController::changed);
  connect(&core.memory.memoryUsage, &AnyProvider::changed, this, &CoreCardsController::changed);
  window.activeProvider.listen(this, [this](bool, bool) { measureIfSeen(); });
}

bool CoreCardsController::connecting() const {
  return m_restarting || m_state.coreStatusProvider.read() == CoreStatus::connecting;
}

QString CoreCardsController::memory() const {
  return TrafficValue::fromBytes(double(m_core.memory.memoryUsage.read())).text();
}

void CoreCardsController::setShown(bool shown) {
  m_shown = shown;
  measureIfSeen();
}

void CoreCardsController::measureIfSeen() { m_core.memory.setActive(m_shown && m_window.activeProvider.read()); }

void CoreCardsController::freeMemory() {
  if (connected()) detach(m_core.api.forceGc());
}

void CoreCardsController::confirmCoreRestart() {
  if (!connecting()) detach(askAndRestart());
}

QCoro::Task<> CoreCardsController::askAndRestart() {
  const char *question = connected() ? "forceRestartCoreTip" : "restartCoreTip";
  const auto sure = co_await whileWanted(m_exists, m_dialogs.confirm({.text = qtTrId(question)}));
  if (sure != true) co_return;
  const bool wasConnected = m_state.isRunningRequestedProvider.read();
  const auto done = co_await m_restarting.during(m_exists, m_core.connection.restartAndRestore());
  // Of a connection that can't be made again the user has been told.
  if (done.failure && (!wasConnected || m_core.connection.isPreparationPhase()))
    reportFailure(m_toasts, qtTrId("restart"), done.failure);
}
