#include "diagnostics_card_controller.h"

#include "app_state.h"
#include "guarded_call.h"
#include "network_diagnostic.h"
#include "services.h"
#include "toast_host.h"

static QString line(const QString &label, const QString &text) { return label + u'：' + text; }

static QStringList linesOf(const DiagnosticSelection &selection) {
  const OrderedMap<Mode, QString> modes{
      {Mode::rule, qtTrId("rule")}, {Mode::global, qtTrId("global")}, {Mode::direct, qtTrId("direct")}};
  QStringList lines{line(qtTrId("networkDiagnosticMode"), modes.value(selection.mode))};
  if (!selection.group.isEmpty()) lines.append(line(qtTrId("networkDiagnosticSelectedGroup"), selection.group));
  lines.append(line(qtTrId("networkDiagnosticSelectedNode"),
                    selection.node.isEmpty() ? qtTrId("networkDiagnosticUnknownNode") : selection.node));
  if (!selection.chainProxy.isEmpty()) lines.append(line(qtTrId("chainProxy"), selection.chainProxy));
  return lines;
}

QStringList renderNetworkDiagnosticReport(const NetworkDiagnosticReport &report) {
  QStringList lines{line(report.code, report.summary)};
  lines += linesOf(report.selection);
  lines.append(qtTrId("networkDiagnosticSelectionNote"));
  for (const NetworkDiagnosticStep &step : report.steps)
    lines.append((step.success ? QStringLiteral("✓ ") : QStringLiteral("✗ ")) + line(step.name, step.detail));
  return lines;
}

DiagnosticsCardController::DiagnosticsCardController(const Services &services, NetworkDiagnostic &diagnostic,
                                                     ExportLogs exportLogs)
    : m_state(services.state),
      m_toasts(services.toasts),
      m_diagnostic(diagnostic),
      m_exportLogs(std::move(exportLogs)) {
  connect(&m_diagnostic.selectionProvider, &AnyProvider::changed, this, &DiagnosticsCardController::selectionChanged);
  m_state.currentPageLabelProvider.listen(this, [this](auto, auto) {
    m_visit = m_visits.begin();
    m_report.reset();
    emit changed();
  });
}

QString DiagnosticsCardController::selection() const {
  return linesOf(m_diagnostic.selectionProvider.read()).join(u'\n');
}

QStringList DiagnosticsCardController::report() const {
  return m_report ? renderNetworkDiagnosticReport(*m_report) : QStringList();
}

void DiagnosticsCardController::runDiagnostic() {
  if (!m_running) detach(run());
}

QCoro::Task<> DiagnosticsCardController::run() {
  m_report.reset();
  const auto report = co_await runGuarded(m_toasts, qtTrId("runNetworkDiagnostics"),
                                          m_running.during(m_visit, m_diagnostic.runNetworkDiagnostic()));
  if (!report) co_return;
  m_report = report;
  emit changed();
  m_toasts.show(line(report->code, report->summary));
}

void DiagnosticsCardController::exportLogs() {
  if (!m_exporting) detach(save());
}

QCoro::Task<> DiagnosticsCardController::save() {
  const auto saved = co_await runGuarded(m_toasts, qtTrId("exportLogs"), m_exporting.during(m_visit, m_exportLogs()),
                                         qtTrId("apiLogExportFailed"));
  if (saved == true) m_toasts.show(qtTrId("exportSuccess"));
}
