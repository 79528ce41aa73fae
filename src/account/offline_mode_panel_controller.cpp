#include "offline_mode_panel_controller.h"

#include "auth_session_controller.h"
#include "dialogs.h"
#include "live_state.h"

OfflineModePanelController::OfflineModePanelController(const LiveState &state, AuthSessionController &session,
                                                       Dialogs &dialogs)
    : m_state(state), m_session(session), m_dialogs(dialogs) {
  connect(&state.offlineModeProvider, &AnyProvider::changed, this, &OfflineModePanelController::changed);
}

bool OfflineModePanelController::offline() const { return m_state.offlineModeProvider.read(); }

void OfflineModePanelController::toggleOfflineModeWithConfirm() {
  if (!m_asking && !m_busy) detach(askAndChange(!offline()));
}

void OfflineModePanelController::restoreOnline() { detach(change(false)); }

QCoro::Task<> OfflineModePanelController::askAndChange(bool enable) {
  m_asking = true;
  const QString question = enable ? "Tarsil/Account/EnableOfflineDialog.qml" : "Tarsil/Account/RestoreOnlineDialog.qml";
  const QVariant sure = co_await whileWanted(m_exists, m_dialogs.show(question));
  m_asking = false;
  if (sure.toBool()) co_await change(enable);
}

QCoro::Task<> OfflineModePanelController::change(bool enable) {
  if (m_busy || enable == offline()) co_return;
  m_busy = true;
  emit changed();
  co_await whileWanted(m_exists, outcomeOf(enable ? m_session.enterOfflineMode() : m_session.tryRememberedLogin()));
  m_busy = false;
  emit changed();
}
