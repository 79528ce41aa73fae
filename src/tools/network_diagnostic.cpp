#include "network_diagnostic.h"

#include "app_log.h"
#include "app_state.h"
#include "current_group.h"
#include "event_references.h"
#include "proxy_controller.h"
#include "records/app_settings.h"
#include "records/network_settings.h"

NetworkDiagnostic::NetworkDiagnostic(const AppState &state, const CurrentGroup &current, NetworkDiagnosticRunner runner)
    : selectionProvider([&state, &current] {
        auto selection = DiagnosticSelection::compute(current.carrierProvider.read(), state.groupsProvider.read(),
                                                      state.patchClashConfigProvider.read().mode,
                                                      current.controller.choicesProvider.read());
        if (const auto proxy = state.appSettingProvider.read().activeChainProxy()) selection.chainProxy = proxy->name;
        return selection;
      }),
      m_state(state),
      m_runner(std::move(runner)) {}

QCoro::Task<NetworkDiagnosticReport> NetworkDiagnostic::runNetworkDiagnostic() {
  const PatchClashConfig settings = m_state.patchClashConfigProvider.read();
  const NetworkDiagnosticContext context{.hasProfile = m_state.currentProfileIdProvider.read().has_value(),
                                         .runningRequested = m_state.isStartProvider.read(),
                                         .systemProxyRequested = m_state.networkSettingProvider.read().systemProxy,
                                         .tunRequested = settings.tun.enable,
                                         .port = settings.mixedPort,
                                         .selection = selectionProvider.read()};
  Json fields{{"running_requested", context.runningRequested},
              {"system_proxy_requested", context.systemProxyRequested},
              {"tun_requested", context.tunRequested},
              {"port", context.port},
              {"mode", context.selection.mode}};
  if (!context.selection.node.isEmpty()) fields["selected_node_ref"] = shortDigestRef(context.selection.node);
  if (!context.selection.group.isEmpty()) fields["selected_group_ref"] = shortDigestRef(context.selection.group);
  diagEvent("network.diagnostic.started", fields);

  const NetworkDiagnosticReport report = co_await whileWanted(m_exists, m_runner.run(context));
  m_latestReport = report.toJson();
  diagEvent("network.diagnostic.completed", m_latestReport);
  co_return report;
}
