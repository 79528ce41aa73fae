#pragma once

#include <QCoroTask>

#include "diagnostic_selection.h"
#include "proxy_result.h"

// Looks where the way to the internet is broken: one step after another, until one fails that explains the rest.

enum class NetworkDiagnosticHttpFailure { network, timeout, tls, http };

struct HttpsProbeResult {
  std::optional<int> status;
  std::optional<qint64> latency;  // ms
  std::optional<NetworkDiagnosticHttpFailure> failure;
};

// How things stand when it begins.
struct NetworkDiagnosticContext {
  bool hasProfile = false;
  bool runningRequested = false;
  bool systemProxyRequested = false;
  bool tunRequested = false;
  int port = 0;
  DiagnosticSelection selection = {};
};

// Follows a change of the language.
struct DiagnosticText {
  const char *id = "";
  QStringList arguments = {};

  operator QString() const;
};

struct NetworkDiagnosticStep {
  DiagnosticText name;
  bool success = false;
  DiagnosticText detail = {};
  HttpsProbeResult answer = {};  // of a website

  Json toJson() const;
};

struct NetworkDiagnosticReport {
  QString code;  // W-NODE-05 and the like
  DiagnosticText summary;
  QList<NetworkDiagnosticStep> steps = {};
  std::optional<SystemProxyOperationResult> systemProxy = {};
  DiagnosticSelection selection = {};

  bool isGood() const { return code == "W-NET-OK"; }
  // Without names of nodes and groups.
  Json toJson() const;
};

class NetworkDiagnosticRunner {
 public:
  struct Probes {
    std::function<QCoro::Task<bool>(QString host)> resolveHost;
    std::function<QCoro::Task<bool>(int port)> reachPort;
    std::function<QCoro::Task<SystemProxyOperationResult>(int port)> inspectSystemProxy;
    std::function<QCoro::Task<bool>(int port)> reachInternet;
    std::function<QCoro::Task<HttpsProbeResult>(int port)> openYouTube;
  };
  // The hosts are those from which the remote configuration comes.
  NetworkDiagnosticRunner(Probes probes, QStringList hosts) : m_probes(std::move(probes)), m_hosts(std::move(hosts)) {}

  QCoro::Task<NetworkDiagnosticReport> run(NetworkDiagnosticContext context) const;

 private:
  QCoro::Task<NetworkDiagnosticReport> runBaseChecks(NetworkDiagnosticContext context) const;
  QCoro::Task<NetworkDiagnosticReport> addYouTubeStep(int port, NetworkDiagnosticReport report) const;
  QCoro::Task<int> countResolvableHosts() const;

  const Probes m_probes;
  const QStringList m_hosts;
};
