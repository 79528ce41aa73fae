#include "backend.h"

#include "app_state.h"
#include "core_inputs.h"
#include "proxy_rule.h"

static QString userAgentOf(const AppState &state) {
  const QString chosen = state.patchClashConfigProvider.read().globalUa.value_or(QString()).trimmed();
  return chosen.isEmpty() ? subscriptionUserAgent() : chosen;
}

Backend::Backend(const AppState &state, Preferences &preferences, LocalSecretStore &secrets,
                 ForegroundActionQueue &queue, const Deployment &deployment, const QString &assets, Dialogs &dialogs,
                 ToastHost &toasts, ApiStatusController::ExportLogs exportLogs)
    : direct(&goDirect),
      connected([&state](const QUrl &url) { return resolveProxy(url, state); }),
      requests(direct, connected, [&state] { return userAgentOf(state); }),
      config(direct, preferences, queue, deployment.backend, assets + "/config/ConFigOss4.emergency.json"),
      lastEndpoint(preferences),
      executor(config, lastEndpoint, endpoints),
      api(connected, executor),
      device(secrets),
      gateway(connected, executor, config, device, deployment.backend.gatewayLabel),
      check(connected, config, queue),
      status(check, queue, dialogs, toasts, std::move(exportLogs)) {
  if (!deployment.system.caFile.isEmpty()) trustAuthority(deployment.system.caFile);
}
