#include "backend_controllers.h"

#include "account_api.h"
#include "api_status_controller.h"
#include "app_state.h"
#include "core_inputs.h"
#include "gateway_client.h"
#include "http_request_service.h"
#include "proxy_rule.h"

static QString userAgentOf(const AppState &state) {
  const QString chosen = state.patchClashConfigProvider.read().globalUa.value_or(QString()).trimmed();
  return chosen.isEmpty() ? subscriptionUserAgent() : chosen;
}

// Each is made of those before it.
struct BackendControllers::Parts {
  Parts(const AppState &state, Preferences &preferences, LocalSecretStore &secrets, ForegroundActionQueue &queue,
        const Deployment &deployment, const QString &assets, Dialogs &dialogs, ToastHost &toasts,
        ApiStatusController::ExportLogs exportLogs)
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
        status(check, queue, dialogs, toasts, std::move(exportLogs)) {}

  HttpClient direct;  // never through the core
  HttpClient connected;
  HttpRequestService requests;
  RemoteConfigService config;
  ApiEndpointStore lastEndpoint;
  ApiEndpointRegistry endpoints;
  ApiExecutor executor;
  XboardApiClient api;
  GatewayDevice device;
  SecureGatewayClient gateway;
  ApiCheck check;
  ApiStatusController status;
};

BackendControllers::BackendControllers(const AppState &state, Preferences &preferences, LocalSecretStore &secrets,
                                       ForegroundActionQueue &queue, const Deployment &deployment,
                                       const QString &assets, Dialogs &dialogs, ToastHost &toasts,
                                       std::function<QCoro::Task<bool>()> exportLogs)
    : m_parts(std::make_unique<Parts>(state, preferences, secrets, queue, deployment, assets, dialogs, toasts,
                                      std::move(exportLogs))),
      connected(m_parts->connected),
      requests(m_parts->requests),
      config(m_parts->config),
      executor(m_parts->executor),
      api(m_parts->api),
      device(m_parts->device),
      gateway(m_parts->gateway),
      check(m_parts->check),
      status(m_parts->status) {
  if (!deployment.system.caFile.isEmpty()) trustAuthority(deployment.system.caFile);
}

BackendControllers::~BackendControllers() = default;
