#include <unistd.h>

#include "app_log.h"
#include "connection.h"
#include "core_control.h"
#include "event_log.h"
#include "failure_type.h"
#include "guarded_call.h"
#include "login_routing.h"
#include "mac_termination.h"
#include "program.h"
#include "records/app_settings.h"
#include "system_proxy_controller.h"
#include "time_limit.h"

using namespace std::chrono_literals;

// How the program ends, and what it does instead when it only closes its window.

QCoro::Task<> Program::handleCloseRequest(bool allowExit) {
  if (allowExit && !state.appSettingProvider.read().minimizeOnExit) {
    co_await exitApp();
    co_return;
  }
  const auto saved = co_await outcomeOf(m_saver.persistCurrentConfig());
  if (saved.failure) appLog("save before hiding failed: " + failureText(saved.failure), LogLevel::warning);
  m_window.hide();
}

QCoro::Task<> Program::exitApp() {
  EventLog::shared().setEnding(true);
  const auto ended = co_await outcomeOf(m_exit.run());
  EventLog::shared().setEnding(false);  // it was called off
  if (ended.failure)
    diagEvent("app.exit.failed",
              {{"error_type", failureType(ended.failure)}, {"exit_requested", m_exit.isProcessEnding()}});
}

ExitSequence::Steps Program::exitSteps() {
  return {.prepare =
              [this](Wanted wanted) {
                QCoro::Task<> left = leaveNetwork("exit", wanted);
                m_window.hide();  // while the system's tools are at work
                return left;
              },
          .isUserAsked = [this] { return m_system.isAskingForPassword(); },
          .callOff = [this] { callOffExit(); },
          .finalSteps = {{"settings", [this] { return saveAll(); }},
                         {"update", [this] { return discardUpdate(); }},
                         {"cleanup", [this] { return removeFromScreen(); }},
                         {"core", [this] { return m_core.close(); }}},
          .process = [this] { return endProcess(); }};
}

// The network settings come first: who can't give them back, for want of a password, is still connected.
QCoro::Task<> Program::leaveNetwork(QString reason, Wanted wanted) {
  co_await m_system.restoreNetwork(reason);
  throwIfUnwanted(wanted);
  co_await endConnection();
  throwIfUnwanted(wanted);
  co_await m_system.checkResidual(reason);
}

// A core that hangs doesn't hold it up, and wouldn't end by itself either.
QCoro::Task<> Program::endConnection() {
  const auto ended = co_await outcomeOf(withTimeLimit(m_core.connection.requestConnection(false), 10s));
  if (!ended.failure) co_return;
  const SharedResult<> stopped(m_core.control.stop());
  m_core.kill();
  co_await outcomeOf(withTimeLimit(stopped.join(), 1s));
}

void Program::callOffExit() {
  tellMacThatWeStay();
  m_system.resume(true);
  m_window.appear();
  detach(tellOfCalledOffExit());
}

QCoro::Task<> Program::tellOfCalledOffExit() {
  const int port = state.patchClashConfigProvider.read().mixedPort;
  // The tools that know it may be what hangs.
  const auto found =
      co_await whileWanted(m_exists, outcomeOf(withTimeLimit(m_system.proxyController.findClosedPort(), 2s)));
  const auto closedPort = found.value.value_or(state.isStartProvider.read() ? std::nullopt : std::optional(port));
  const char *rest = closedPort ? "systemProxyLeftBehind" : "exitLeavesProxy";
  const Question question{.text = qtTrId("networkCleanupFailed") + "\n\n" + qtTrId(rest).arg(closedPort.value_or(port)),
                          .title = qtTrId("exit"),
                          .confirm = {qtTrId("exportLogs")},
                          .cancel = {qtTrId("closeAction")},
                          .name = "exit-called-off"};
  const QPointer<ViewRequest> dialog = m_dialogs.open(question);
  dialog->outlastSession();
  // What it says holds for the connection as it is now.
  state.isStartProvider.listen(dialog, [dialog](bool, bool) { dialog->withdraw(); });
  if (co_await dialog->answered() != true) co_return;
  co_await runGuarded(m_toasts, question.confirm.label, m_diagnostics.exportDiagnostics(),
                      qtTrId("apiLogExportFailed"));
}

QCoro::Task<> Program::saveAll() {
  m_proxies.routing.save();
  return m_saver.flush();
}

QCoro::Task<> Program::discardUpdate() {
  m_update.discardDownload();
  co_return;
}

QCoro::Task<> Program::removeFromScreen() {
  m_tray.setShown(false);
  m_window.hide();
  co_return;
}

QCoro::Task<> Program::endProcess() {
  m_core.kill();
  diagEvent("app.exit.process_exit");
  co_await m_storage.finishWrites();
  _exit(0);
}
