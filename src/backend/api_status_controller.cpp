#include "api_status_controller.h"

#include "api_failure_text.h"
#include "app_log.h"
#include "dialogs.h"
#include "failure_type.h"
#include "toast_host.h"

using namespace std::chrono_literals;

ApiStatusController::ApiStatusController(ApiCheck &check, ForegroundActionQueue &queue, Dialogs &dialogs,
                                         ToastHost &toasts, ExportLogs exportLogs)
    : m_check(check), m_queue(queue), m_dialogs(dialogs), m_toasts(toasts), m_exportLogs(std::move(exportLogs)) {
  m_again.setSingleShot(true);
  m_again.callOnTimeout(this, &ApiStatusController::checkIfShown);
  connect(&queue, &ForegroundActionQueue::changed, this, &ApiStatusController::checkIfShown);
}

void ApiStatusController::setShown(bool shown) {
  if (shown == m_shown) return;
  m_shown = shown;
  emit changed();
  checkIfShown();
}

void ApiStatusController::checkIfShown() {
  if (m_shown && m_queue.isOpen()) detach(check(false));
}

int ApiStatusController::percent() const {
  return endpointCount() == 0 ? 0 : qRound(100.0 * reachableCount() / endpointCount());
}

ApiStatusController::ApiHealthLevel ApiStatusController::level() const {
  if (endpointCount() == 0) return ApiHealthLevel::unavailable;
  if (percent() >= 80) return ApiHealthLevel::healthy;
  return percent() < 50 ? ApiHealthLevel::critical : ApiHealthLevel::warning;
}

QVariantList ApiStatusController::endpoints() const {
  QVariantList endpoints;
  for (int index = 0; index < endpointCount(); ++index) {
    const EndpointProbeResult &result = m_result.results[index];
    endpoints.append(QVariantMap{{"reachable", result.reachable},
                                 {"latency", int(result.latency.count())},
                                 {"reason", result.failure ? describeApiFailure(*result.failure) : QString()},
                                 {"testing", m_checking || m_testing.contains(index)}});
  }
  return endpoints;
}

QString ApiStatusController::failure() const {
  return m_result.failure ? describeApiFailure(*m_result.failure) : qtTrId("apiStatusUnavailable");
}

void ApiStatusController::openDialog(bool testAgain) {
  m_dialogs.open("Tarsil/Backend/ApiStatusDialog.qml", {{"status", QVariant::fromValue(this)}});
  if (testAgain || endpointCount() == 0) testAll();
}

void ApiStatusController::testAll() { detach(check(true)); }

// A newer check takes the place of a running one, and does what somebody asked that one for.
QCoro::Task<> ApiStatusController::check(bool force) {
  const Wanted wanted = m_checks.begin();
  m_checking = true;
  m_forced |= force;
  emit changed();
  m_result = co_await whileWanted(wanted, m_check.checkRemoteConfig(m_forced, wanted));
  ++m_checkCount;
  if (reachableCount() == 0) m_again.start(30s);  // the answer may be the former one: ApiCheck asks less and less often
  m_checking = m_forced = false;
  emit changed();
}

void ApiStatusController::testEndpoint(int index) {
  if (!m_checking && index < endpointCount() && !m_testing.contains(index)) detach(test(index));
}

QCoro::Task<> ApiStatusController::test(int index) {
  const int checkCount = m_checkCount;
  m_testing.insert(index);
  emit changed();
  const EndpointProbeResult result =
      co_await whileWanted(m_exists, m_check.probeEndpoint(m_result.results[index].endpoint));
  m_testing.remove(index);
  // Meanwhile a check may have brought newer results, or other endpoints.
  if (checkCount == m_checkCount) m_result.results[index] = result;
  emit changed();
}

void ApiStatusController::exportLogs() {
  if (!m_exporting) detach(runExport());
}

QCoro::Task<> ApiStatusController::runExport() {
  const auto saved = co_await m_exporting.during(m_exists, m_exportLogs());
  if (saved.value == true) m_toasts.showNow(qtTrId("exportSuccess"));
  if (!saved.failure) co_return;
  diagEvent("auth.diagnostic.export.failed", {{"error_type", failureType(saved.failure)}});
  m_toasts.showNow(qtTrId("apiLogExportFailed"));
}
