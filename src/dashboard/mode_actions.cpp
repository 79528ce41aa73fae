#include "mode_actions.h"

#include "app_state.h"
#include "dialogs.h"
#include "mode_switch.h"
#include "records/app_settings.h"
#include "system_action_notifier.h"

ModeActions::ModeActions(AppState &state, ModeSwitch &modes, SystemActionNotifier &system, Dialogs &dialogs)
    : m_state(state), m_modes(modes), m_system(system), m_dialogs(dialogs) {
  connect(&state.patchClashConfigProvider, &AnyProvider::changed, this, &ModeActions::changed);
}

bool ModeActions::rule() const { return m_state.patchClashConfigProvider.read().mode == Mode::rule; }
bool ModeActions::global() const { return m_state.patchClashConfigProvider.read().mode == Mode::global; }
bool ModeActions::tun() const { return m_state.tunActiveProvider.read(); }

void ModeActions::selectRuleMode() { m_modes.requestOutboundModeChange(Mode::rule); }

void ModeActions::selectGlobalMode() {
  if (global())
    m_modes.requestOutboundModeChange(Mode::global);  // the way back to rule mode may have begun
  else
    detach(confirmGlobalMode());
}

void ModeActions::toggleTun() { m_system.toggleTun(); }

QCoro::Task<> ModeActions::confirmGlobalMode() {
  if (!m_state.appSettingProvider.read().skipGlobalModeConfirmation) {
    const QPointer<ViewRequest> question = m_dialogs.open("Tarsil/Dashboard/GlobalModeConfirmationDialog.qml");
    m_state.ruleAccountKeyProvider.listen(question, [question](const auto &, const auto &) { question->withdraw(); });
    const QVariant answer = co_await whileWanted(m_exists, question->answered());
    if (!answer.isValid()) co_return;
    if (answer.toMap()["dontShowAgain"].toBool())
      m_state.appSettingProvider.update([](AppSettingProps &app) { app.skipGlobalModeConfirmation = true; });
  }
  const QString message = qtTrId("syncingCurrentNodeForModeSwitch");
  const auto waiting = m_dialogs.pleaseWait(message, "global-mode-selection-progress");
  co_await whileWanted(m_exists, m_modes.switchAndTell(Mode::global));
}
