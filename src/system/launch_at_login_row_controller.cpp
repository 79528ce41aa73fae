#include "launch_at_login_row_controller.h"

#include "app_state.h"
#include "failures.h"
#include "records/app_settings.h"

namespace {

// Empty if all went well.
QString codeOf(const Outcome<> &outcome) {
  try {
    outcome.get();
    return {};
  } catch (const AutoLaunchException &failure) {
    return failure.code();
  }
}

}  // namespace

LaunchAtLoginRowController::LaunchAtLoginRowController(AppState &state, SystemActionNotifier &system)
    : m_state(state), m_system(system) {
  connect(&state.appSettingProvider, &AnyProvider::changed, this, &LaunchAtLoginRowController::changed);
}

QString LaunchAtLoginRowController::error() const {
  return m_errorCode.isEmpty() ? QString() : launchFailureText(m_errorCode);
}

void LaunchAtLoginRowController::refresh() {
  if (!m_applying) detach(read());
}

void LaunchAtLoginRowController::toggle(bool enabled) {
  if (!m_reading && !m_applying && !m_blocked) detach(apply(enabled));
}

QCoro::Task<> LaunchAtLoginRowController::read() {
  m_errorCode.clear();
  m_errorCode = codeOf(co_await m_reading.during(m_exists, m_system.refreshLaunchAtLogin()));
  m_blocked = !m_errorCode.isEmpty();
  emit changed();
}

QCoro::Task<> LaunchAtLoginRowController::apply(bool enabled) {
  m_errorCode.clear();
  m_errorCode = codeOf(co_await m_applying.during(m_exists, m_system.setLaunchAtLogin(enabled)));
  m_blocked = m_errorCode == "readFailed" || m_errorCode == "rollbackFailed";
  emit changed();
}

bool LaunchAtLoginRowController::launches() const { return m_state.appSettingProvider.read().autoLaunch; }
