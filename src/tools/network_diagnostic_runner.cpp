#include "network_diagnostic_runner.h"

#include "enum_text.h"
#include "event_references.h"

namespace {

bool isReached(const HttpsProbeResult &answer) {
  return !answer.failure && answer.status >= 200 && answer.status <= 299 && answer.latency >= 0;
}

QString describeYouTubeResult(const HttpsProbeResult &answer) {
  if (isReached(answer)) return qtTrId("networkDiagnosticYouTubeSuccess").arg(*answer.latency).arg(*answer.status);
  if (answer.status) return qtTrId("networkDiagnosticYouTubeHttpFailure").arg(*answer.status);
  if (answer.failure == NetworkDiagnosticHttpFailure::timeout) return qtTrId("networkDiagnosticYouTubeTimeout");
  if (answer.failure == NetworkDiagnosticHttpFailure::tls) return qtTrId("networkDiagnosticYouTubeTlsFailure");
  return qtTrId("networkDiagnosticYouTubeNetworkFailure");
}

QString describeFailure(const SystemProxyOperationResult &result) {
  const QString error = result.systemError ? " / " + QString::number(*result.systemError) : QString();
  return qtTrId("networkDiagnosticProxyFailure").arg(diagnosticCode(result), result.stage, error);
}

}  // namespace

Json NetworkDiagnosticStep::toJson() const {
  Json json{{"name", name}, {"success", success}, {"detail", detail}};
  if (answer.latency) json["latency_ms"] = *answer.latency;
  if (answer.status) json["http_status"] = *answer.status;
  if (answer.failure) json["failure"] = *answer.failure;
  return json;
}

Json NetworkDiagnosticReport::toJson() const {
  Json json{{"diagnostic_code", code}, {"success", isGood()}, {"summary", summary}, {"steps", Json::array()}};
  for (const NetworkDiagnosticStep &step : steps) json["steps"].push_back(step.toJson());
  json["mode"] = selection.mode;
  if (!selection.node.isEmpty()) json["selected_node_ref"] = shortDigestRef(selection.node);
  if (!selection.group.isEmpty()) json["selected_group_ref"] = shortDigestRef(selection.group);
  if (systemProxy) json["system_proxy"] = eventFields(*systemProxy);
  return json;
}

QCoro::Task<NetworkDiagnosticReport> NetworkDiagnosticRunner::run(NetworkDiagnosticContext context) const {
  NetworkDiagnosticReport report = co_await runBaseChecks(context);
  if (report.isGood()) report = co_await addYouTubeStep(context.port, std::move(report));
  report.selection = context.selection;
  co_return report;
}

QCoro::Task<int> NetworkDiagnosticRunner::countResolvableHosts() const {
  std::vector<QCoro::Task<bool>> lookups;  // all at once
  for (const QString &host : m_hosts) lookups.push_back(m_probes.resolveHost(host));
  int count = 0;
  for (auto &lookup : lookups)
    if (co_await lookup) ++count;
  co_return count;
}

QCoro::Task<NetworkDiagnosticReport> NetworkDiagnosticRunner::runBaseChecks(NetworkDiagnosticContext context) const {
  NetworkDiagnosticReport report;
  const auto end = [&report](const QString &code, const QString &summary) {
    report.code = code;
    report.summary = summary;
    return NetworkDiagnosticReport(report);
  };
  if (!context.hasProfile) co_return end("W-PROFILE-01", qtTrId("networkDiagnosticNoProfile"));

  const int resolvable = co_await countResolvableHosts();
  report.steps.append({.name = qtTrId("networkDiagnosticConfigDomains"),
                       .success = resolvable > 0,
                       .detail = qtTrId("networkDiagnosticConfigDomainsResult").arg(resolvable).arg(m_hosts.size())});
  if (!context.runningRequested) co_return end("W-CORE-01", qtTrId("networkDiagnosticCoreNotRunning"));

  const QString address = QStringLiteral("127.0.0.1:%1").arg(context.port);
  const bool isListening = co_await m_probes.reachPort(context.port);
  report.steps.append(
      {.name = qtTrId("networkDiagnosticLocalProxyPort"),
       .success = isListening,
       .detail = (isListening ? qtTrId("networkDiagnosticPortListening") : qtTrId("networkDiagnosticPortUnavailable"))
                     .arg(address)});
  if (!isListening) co_return end("W-PORT-02", qtTrId("networkDiagnosticPortNotListening"));

  if (context.systemProxyRequested) {
    report.systemProxy = co_await m_probes.inspectSystemProxy(context.port);
    const bool isSet = report.systemProxy->success;
    report.steps.append({.name = qtTrId("networkDiagnosticWindowsSystemProxy"),
                         .success = isSet,
                         .detail = isSet ? qtTrId("networkDiagnosticProxyVerified").arg(address)
                                         : describeFailure(*report.systemProxy)});
  }

  const bool hasInternet = co_await m_probes.reachInternet(context.port);
  report.steps.append(
      {.name = qtTrId("networkDiagnosticNodeInternet"),
       .success = hasInternet,
       .detail = hasInternet ? qtTrId("networkDiagnosticInternetSuccess") : qtTrId("networkDiagnosticInternetFailed")});

  if (report.systemProxy && !report.systemProxy->success)
    co_return end(diagnosticCode(*report.systemProxy), qtTrId("networkDiagnosticSystemProxyInvalid"));
  if (!hasInternet) co_return end("W-NODE-05", qtTrId("networkDiagnosticNodeUnavailable"));
  if (!context.systemProxyRequested && !context.tunRequested)
    co_return end("W-ROUTE-08", qtTrId("networkDiagnosticTrafficEntryMissing"));
  if (resolvable == 0) co_return end("W-DNS-01", qtTrId("networkDiagnosticConfigDnsFailed"));
  co_return end("W-NET-OK", qtTrId("networkDiagnosticInternetSuccess"));
}

QCoro::Task<NetworkDiagnosticReport> NetworkDiagnosticRunner::addYouTubeStep(int port,
                                                                             NetworkDiagnosticReport report) const {
  const HttpsProbeResult answer = co_await m_probes.openYouTube(port);
  const bool isGood = isReached(answer);
  report.steps.append({.name = qtTrId("networkDiagnosticYouTube"),
                       .success = isGood,
                       .detail = describeYouTubeResult(answer),
                       .answer = answer});
  report.code = isGood ? "W-NET-OK" : "W-YOUTUBE-01";
  report.summary = isGood ? qtTrId("networkDiagnosticSuccess") : qtTrId("networkDiagnosticYouTubeFailed");
  co_return report;
}
