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
  if (!m_asking && !busy()) detach(askAndChange(!offline()));
}

void OfflineModePanelController::restoreOnline() { detach(change(false)); }

QCoro::Task<> OfflineModePanelController::askAndChange(bool enable) {
  const auto sure = co_await m_asking.during(m_exists, enable ? confirmOffline() : confirmOnline());
  if (sure.get()) co_await change(enable);
}

QCoro::Task<bool> OfflineModePanelController::confirmOffline() {
  const QVariant sure = co_await m_dialogs.show("Tarsil/Account/EnableOfflineDialog.qml");
  co_return sure.toBool();
}

QCoro::Task<bool> OfflineModePanelController::confirmOnline() {
  const auto sure = co_await m_dialogs.confirm({.text = qtTrId("restoreOnlineHint"),
                                                .title = qtTrId("restoreOnline"),
                                                .confirm = {qtTrId("restoreOnline"), "restore-online-button"},
                                                .cancel = {.name = "restore-online-cancel-button"},
                                                .icon = "cloud_sync",
                                                .name = "restore-online-dialog"});
  co_return sure == true;
}

QCoro::Task<> OfflineModePanelController::change(bool enable) {
  if (busy() || enable == offline()) co_return;
  BusyMark &mark = enable ? m_enabling : m_restoring;
  co_await mark.during(m_exists, enable ? m_session.enterOfflineMode() : m_session.tryRememberedLogin());
}
