#include "proxy_repair.h"

#include "enum_text.h"

using namespace std::chrono_literals;

namespace {

QString addressOf(int port) { return QStringLiteral("%1:%2").arg(localAddress).arg(port); }

// What a service had before the program came to it isn't somebody else's answer to that.
bool isOurTask(const SystemProxyOperationResult &inspection) {
  const bool isSwitchedOff = inspection.readbackAutomaticProxyEnabled == false && !inspection.usesOtherServer;
  return inspection.stage == "readback_mismatch" && (inspection.isUntouched || isSwitchedOff);
}

}  // namespace

QCoro::Task<StartupRepairOutcome> repairLeftoverProxy(SystemProxy &proxy, int port, Wanted wanted) {
  using Status = MacOSProxyRepairStatus;
  StartupRepairOutcome outcome;
  if (proxy.hasChanges()) {
    outcome.cleanup = co_await whileWanted(wanted, proxy.restore());
    outcome.status = !outcome.cleanup->success       ? Status::cleanupFailed
                     : outcome.cleanup->writeSkipped ? Status::notOwned
                                                     : Status::cleaned;
    if (outcome.status != Status::notOwned) co_return outcome;
  }

  outcome.inspection = co_await whileWanted(wanted, proxy.inspect(port));
  if (outcome.inspection->readbackServer != addressOf(port)) co_return outcome;
  const LocalPortAttempt attempt = co_await whileWanted(wanted, probeLocalPortOnce(port, 350ms));
  if (attempt.ok) {
    outcome.status = Status::active;
    co_return outcome;
  }
  outcome.cleanup = co_await whileWanted(wanted, proxy.stop(port));
  outcome.status = !outcome.cleanup->success                             ? Status::cleanupFailed
                   : outcome.cleanup->stage == "skipped_active_listener" ? Status::active
                   : outcome.cleanup->writeSkipped                       ? Status::notOwned
                                                                         : Status::cleaned;
  co_return outcome;
}

QCoro::Task<ProxyGuardOutcome> checkAndRepair(SystemProxy &proxy, int port, QStringList bypassDomains, Wanted wanted) {
  ProxyGuardOutcome outcome{.inspection = co_await whileWanted(wanted, proxy.inspect(port))};
  if (outcome.inspection.success || !isOurTask(outcome.inspection)) co_return outcome;
  outcome.readiness = co_await whileWanted(wanted, probeLocalPortReadiness(port, wanted));
  if (outcome.readiness->status != LocalPortProbeStatus::ready) co_return outcome;
  outcome.repair = co_await whileWanted(wanted, proxy.start(port, bypassDomains));
  co_return outcome;
}

Json eventFields(const StartupRepairOutcome &outcome) {
  Json fields{{"platform", "macos"}, {"status", outcome.status}};
  if (outcome.inspection) fields["inspection"] = eventFields(*outcome.inspection);
  if (outcome.cleanup) fields["cleanup"] = eventFields(*outcome.cleanup);
  return fields;
}

Json eventFields(const ProxyGuardOutcome &outcome) {
  Json fields{{"platform", "macos"},
              {"repaired", outcome.repair && outcome.repair->success},
              {"inspection", eventFields(outcome.inspection)}};
  if (outcome.readiness) fields["readiness"] = eventFields(*outcome.readiness);
  if (outcome.repair) fields["repair"] = eventFields(*outcome.repair);
  return fields;
}
