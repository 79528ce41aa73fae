#include "core_logs_page_controller.h"

#include "dialogs.h"
#include "guarded_call.h"
#include "toast_host.h"
#include "typed_text.h"

static QVariantMap describe(const Log &line) {
  return {{"text", line.payload}, {"level", nameOf(line.logLevel)}, {"time", line.dateTime}};
}

CoreLogsPageController::CoreLogsPageController(const Provider<BoundedList<Log>> &logs, Dialogs &dialogs,
                                               ToastHost &toasts, ExportLogs exportLogs)
    : ListPageController(logs),
      m_logs(logs),
      m_dialogs(dialogs),
      m_toasts(toasts),
      m_exportLogs(std::move(exportLogs)),
      m_rows(&describe) {}

void CoreLogsPageController::search() {
  m_rows.search(
      [query = query(), keywords = keywords()](const Log &line) { return matchesSearch(line, query, keywords); });
}

bool matchesSearch(const Log &line, const QString &query, const QStringList &keywords) {
  const QString level = nameOf(line.logLevel);
  const auto isLevel = [&](const QString &keyword) { return keyword == level; };
  return std::all_of(keywords.begin(), keywords.end(), isLevel) &&
         (isFoundBy(query, line.payload) || isFoundBy(query, level));
}

void CoreLogsPageController::exportLogs() { detach(runLogExport()); }

QCoro::Task<> CoreLogsPageController::runLogExport() {
  const auto saved = co_await runGuarded(m_toasts, qtTrId("exportLogs"), whileWanted(m_exists, m_exportLogs()),
                                         qtTrId("apiLogExportFailed"));
  if (saved == true) co_await m_dialogs.tell(qtTrId("exportSuccess"));
}
