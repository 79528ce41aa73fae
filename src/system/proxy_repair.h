#pragma once

#include "port_probe.h"
#include "system_proxy.h"

// What is done about a system proxy that isn't as it should be, and nobody asked for it.

enum class MacOSProxyRepairStatus { notOwned, active, cleaned, cleanupFailed };

struct StartupRepairOutcome {
  MacOSProxyRepairStatus status = MacOSProxyRepairStatus::notOwned;
  std::optional<SystemProxyOperationResult> inspection;
  std::optional<SystemProxyOperationResult> cleanup;
};

// After a run of the program that ended in the middle: gives back what that run had changed, and switches off what
// still leads to a port on which nothing listens.
QCoro::Task<StartupRepairOutcome> repairLeftoverProxy(SystemProxy &proxy, int port, Wanted wanted);

struct ProxyGuardOutcome {
  SystemProxyOperationResult inspection;
  std::optional<LocalPortProbeResult> readiness;
  std::optional<SystemProxyOperationResult> repair;
};

// While the program is connected: switches the proxy on again if it was switched off, and on another network for the
// first time. One that somebody else has set since then stays.
QCoro::Task<ProxyGuardOutcome> checkAndRepair(SystemProxy &proxy, int port, QStringList bypassDomains, Wanted wanted);

Json eventFields(const StartupRepairOutcome &outcome);
Json eventFields(const ProxyGuardOutcome &outcome);
