/*
 * Builds the tools and connects them to the network, the core and the settings of the deployment.
 * Parts holds all of them, and the public methods merely reach into it. Much of the wiring is done
 * by lambdas that refer to the sources and run long after construction, so the sources must live
 * longer than this object.
 */
#include "tools_controllers.h"

#include "app_state.h"
#include "backend_controllers.h"
#include "chain_proxy_dialog_controller.h"
#include "core_controllers.h"
#include "deployment.h"
#include "diagnostics_card_controller.h"
#include "edge_probes.h"
#include "ip_lookup_dialog_controller.h"
#include "local_port_probes.h"
#include "network_diagnostic.h"
#include "port_probe.h"
#include "preferred_ip_page_controller.h"
#include "proxies_controllers.h"
#include "public_ip_lookup.h"
#include "services.h"
#include "streaming_unlock_page_controller.h"
#include "system_controllers.h"
#include "system_proxy_controller.h"
#include "toolbox_controller.h"

// Scheme, port and path are dropped. QUrl takes an address without a scheme for a path, which
// makes its host empty; such an entry stays in the list.
static QStringList hostsOf(const QStringList &addresses) {
  QStringList hosts;
  for (const QString &address : addresses) hosts.append(QUrl(address).host());
  return hosts;
}

static NetworkDiagnosticRunner::Probes probesOf(const Deployment::Tools &addresses,
                                                SystemProxyController &systemProxy) {
  // The last two lambdas carry their own copies of the addresses, since they run after the
  // deployment passed in may be gone. The system proxy is held by reference, because its current
  // state is what counts.
  return {.resolveHost = &isHostResolvable,
          .reachPort = &isLocalPortReachable,
          .inspectSystemProxy = [&systemProxy](int port) { return systemProxy.inspect(port); },
          .reachInternet =
              [checks = addresses.connectivityChecks](int port) { return probeInternetThroughProxy(port, checks); },
          .openYouTube = [address = addresses.youtube](int port) { return probeYouTubeHttps(port, address); }};
}

// Each is made of those before it.
struct ToolsControllers::Parts {
  Parts(const Services &services, const Deployment &deployment, const ToolsSources &sources,
        std::function<QCoro::Task<bool>()> exportLogs, QObject *owner)
      : diagnostic(
            services.state, sources.proxies.current,
            {probesOf(deployment.tools, sources.system.proxyController), hostsOf(deployment.backend.configSources)}),
        diagnostics(services, diagnostic, std::move(exportLogs)),
        preferredIp(services,
                    CloudflareIpOptimizer(edgeProbes(services.state, deployment.tools.cloudflare,
                                                     sources.backend.requests, sources.backend.config)),
                    sources.core.connection),
        ipLookup(sources.backend.requests, deployment.tools.ipServices, services.dialogs),
        streaming(services,
                  {deployment.tools.streaming,
                   [&http = sources.backend.requests](QUrl address) { return fetchStreamingPage(http, address); }},
                  [&http = sources.backend.requests, services = deployment.tools.ipServices, owner] {
                    // While Parts is being made, the owner is itself under construction. It is
                    // just captured at that point and gets used when a lookup starts.
                    return lookupPublicIp(http, services, owner);
                  }),
        chainProxy({services.state, sources.core.api, sources.core.connection, sources.proxies.controller},
                   services.dialogs, services.toasts),
        toolbox(services, deployment.tools, {preferredIp, ipLookup, streaming, chainProxy}) {}

  // Members are made in the order of these declarations, whatever the order in the initializer
  // list, and destroyed in reverse. diagnostics takes diagnostic, so it must follow it. toolbox
  // keeps references to the four controllers above it, so it has to stay last: it is made when
  // they exist and is gone before they are.
  NetworkDiagnostic diagnostic;
  DiagnosticsCardController diagnostics;
  PreferredIpPageController preferredIp;
  IpLookupDialogController ipLookup;
  StreamingUnlockPageController streaming;
  ChainProxyDialogController chainProxy;
  ToolboxController toolbox;
};

ToolsControllers::ToolsControllers(const Services &services, const Deployment &deployment, const ToolsSources &sources,
                                   std::function<QCoro::Task<bool>()> exportLogs)
    : m_parts(std::make_unique<Parts>(services, deployment, sources, std::move(exportLogs), this)) {}

// Has to stand here, where Parts is a complete type: unique_ptr can't delete one that is merely
// declared, as it is in the header.
ToolsControllers::~ToolsControllers() = default;

// Points into m_parts, as does the next one: the caller doesn't own it, and it is valid as long as
// this object lives.
ToolboxController *ToolsControllers::toolbox() const { return &m_parts->toolbox; }
DiagnosticsCardController *ToolsControllers::diagnostics() const { return &m_parts->diagnostics; }

// Runs on the same object that the diagnostics card uses, and from which latestDiagnostic reads
// its report.
QCoro::Task<QString> ToolsControllers::diagnoseNetwork() {
  const NetworkDiagnosticReport report = co_await m_parts->diagnostic.runNetworkDiagnostic();
  co_return report.code;
}

Json ToolsControllers::latestDiagnostic() const { return m_parts->diagnostic.latestReport(); }
