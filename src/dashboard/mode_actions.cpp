#include "mode_actions.h"

#include "app_state.h"
#include "dialogs.h"
#include "system_action_notifier.h"

ModeActions::ModeActions(AppState &state, SystemActionNotifier &system, Dialogs &dialogs)
    : m_state(state), m_system(system), m_dialogs(dialogs) {
  connect(&state.patchClashConfigProvider, &AnyProvider::changed, this, &ModeActions::changed);
}

bool ModeActions::rule() const { return m_state.patchClashConfigProvider.read().mode == Mode::rule; }
bool ModeActions::global() const { return m_state.patchClashConfigProvider.read().mode == Mode::global; }
bool ModeActions::tun() const { return m_state.tunActiveProvider.read(); }

void ModeActions::selectRuleMode() { setMode(Mode::rule); }

void ModeActions::selectGlobalMode(QObject *control) {
  if (!global()) detach(confirmGlobalMode(control));
}

void ModeActions::toggleTun() { m_system.toggleTun(); }

QCoro::Task<> ModeActions::confirmGlobalMode(QPointer<QObject> control) {
  if (!m_state.appSettingProvider.read().skipGlobalModeConfirmation) {
    const QPointer<ViewRequest> question = m_dialogs.open("Tarsil/Dashboard/GlobalModeConfirmationDialog.qml");
    connect(control, &QObject::destroyed, question, &ViewRequest::withdraw);
    const QVariant answer = co_await whileWanted(m_exists, question->answered());
    if (!answer.isValid()) co_return;
    if (answer.toMap()["dontShowAgain"].toBool())
      m_state.appSettingProvider.update([](AppSettingProps &app) { app.skipGlobalModeConfirmation = true; });
  }
  setMode(Mode::global);
}

void ModeActions::setMode(Mode mode) {
  m_state.patchClashConfigProvider.update([=](PatchClashConfig &core) { core.mode = mode; });
}
