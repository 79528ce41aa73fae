#pragma once

#include "network_diagnostic_runner.h"
#include "provider.h"
#include "waiting.h"

struct AppState;
struct CurrentGroup;

// Runs the diagnostic on the program as it stands, for who asks on the page of settings and for the connection after
// the network came back.
class NetworkDiagnostic {
 public:
  NetworkDiagnostic(const AppState &state, const CurrentGroup &current, NetworkDiagnosticRunner runner);

  QCoro::Task<NetworkDiagnosticReport> runNetworkDiagnostic();
  // Null if there was none.
  const Json &latestReport() const { return m_latestReport; }

  const Computed<DiagnosticSelection> selectionProvider;

 private:
  const AppState &m_state;
  const NetworkDiagnosticRunner m_runner;
  Json m_latestReport;
  Existence m_exists;
};
