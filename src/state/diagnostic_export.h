#pragma once

#include <QCoroTask>
#include "app_paths.h"

struct AppState;

// Gathers what helps to find a fault (a snapshot of the state, the event log, the lines of the log page) in one text
// file, without secrets and personal data. The user decides where it goes.
class DiagnosticExport {
 public:
  // Gives the path, or none if the user thinks better of it.
  using ChoosePath = std::function<QCoro::Task<std::optional<QString>>(QString suggestedName, QString directory)>;
  // The latest network diagnostic as JSON; null if there was none.
  using LatestDiagnostic = std::function<Json()>;

  DiagnosticExport(const AppState &state, AppPaths paths, ChoosePath choosePath, LatestDiagnostic latestDiagnostic)
      : m_state(state),
        m_paths(std::move(paths)),
        m_choosePath(std::move(choosePath)),
        m_latestDiagnostic(std::move(latestDiagnostic)) {}

  // Tells whether a file was written.
  QCoro::Task<bool> exportDiagnostics() const;

 private:
  QCoro::Task<QByteArray> gather() const;
  QCoro::Task<bool> save(QByteArray text) const;
  Json snapshot() const;

  const AppState &m_state;
  AppPaths m_paths;
  ChoosePath m_choosePath;
  LatestDiagnostic m_latestDiagnostic;
};
