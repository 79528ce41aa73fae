#include "network_diagnostic.h"

#include "app_log.h"
#include "app_state.h"
#include "event_references.h"
#include "records/settings.h"

DiagnosticSelection NetworkDiagnostic::selection() const {
  const Profile profile = m_state.currentProfileProvider.read().value_or(Profile());
  return DiagnosticSelection::compute(profile.currentGroupName.value_or(QString()), m_state.groupsProvider.read(),
                                      m_state.patchClashConfigProvider.read().mode, profile.selectedMap);
}

QCoro::Task<NetworkDiagnosticReport> NetworkDiagnostic::runNetworkDiagnostic() {
  const PatchClashConfig settings = m_state.patchClashConfigProvider.read();
  const NetworkDiagnosticContext context{.hasProfile = m_state.currentProfileIdProvider.read().has_value(),
                                         .runningRequested = m_state.isStartProvider.read(),
                                         .systemProxyRequested = m_state.networkSettingProvider.read().systemProxy,
                                         .tunRequested = settings.tun.enable,
                                         .port = settings.mixedPort,
                                         .selection = selection()};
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
