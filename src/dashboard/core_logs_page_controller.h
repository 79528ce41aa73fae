#pragma once

#include "list_page_controller.h"
#include "live_state.h"
#include "record_list.h"
#include "waiting.h"

class Dialogs;
class ToastHost;

// The lines that program and core have logged.
class CoreLogsPageController : public ListPageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")

 public:
  // Tells whether the user saved the logs.
  using ExportLogs = std::function<QCoro::Task<bool>()>;

  CoreLogsPageController(const Provider<BoundedList<Log>> &logs, Dialogs &dialogs, ToastHost &toasts,
                         ExportLogs exportLogs);

  QAbstractItemModel *rows() override { return &m_rows; }

  Q_INVOKABLE void exportLogs();

 protected:
  void update() override { m_rows.update(m_logs.read().items()); }
  void search() override;

 private:
  QCoro::Task<> runLogExport();

  const Provider<BoundedList<Log>> &m_logs;
  Dialogs &m_dialogs;
  ToastHost &m_toasts;
  const ExportLogs m_exportLogs;
  RecordList<Log> m_rows;
  Existence m_exists;
};

// Whether a line is of the level that the keywords name, and has the query in its text or level.
bool matchesSearch(const Log &line, const QString &query, const QStringList &keywords);
