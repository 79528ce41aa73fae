#include "backend_controllers.h"

#include "account_api.h"
#include "api_status_controller.h"
#include "app_state.h"
#include "core_inputs.h"
#include "gateway_client.h"
#include "http_request_service.h"
#include "proxy_rule.h"
#include "services.h"

static QString userAgentOf(const AppState &state) {
  const QString chosen = state.patchClashConfigProvider.read().globalUa.value_or(QString()).trimmed();
  return chosen.isEmpty() ? subscriptionUserAgent() : chosen;
}

// Each is made of those before it.
struct BackendControllers::Parts {
  Parts(const Services &services, const Deployment &deployment, const QString &assets,
        ApiStatusController::ExportLogs exportLogs)
      : direct(&goDirect),
        connected([&state = services.state](const QUrl &url) { return resolveProxy(url, state); }),
        requests(direct, connected, [&state = services.state] { return userAgentOf(state); }),
        config(direct, services.preferences, services.foreground, deployment.backend,
               assets + "/config/ConFigOss4.emergency.json"),
        lastEndpoint(services.preferences),
        executor(config, lastEndpoint, endpoints),
        api(connected, executor, services.app),
        device(services.secrets),
        gateway(connected, executor, config, device, services.app, deployment.backend.gatewayLabel),
        check(connected, config, endpoints, services.foreground),
        status(check, services.foreground, services.dialogs, services.toasts, std::move(exportLogs)) {}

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

BackendControllers::BackendControllers(const Services &services, const Deployment &deployment, const QString &assets,
                                       std::function<QCoro::Task<bool>()> exportLogs)
    : m_parts(std::make_unique<Parts>(services, deployment, assets, std::move(exportLogs))),
      connected(m_parts->connected),
      requests(m_parts->requests),
      config(m_parts->config),
      executor(m_parts->executor),
      api(m_parts->api),
      device(m_parts->device),
      gateway(m_parts->gateway),
      check(m_parts->check),
      status(m_parts->status) {
  // Somebody may have signed out while nobody could tell the operator.
  check.answered = [this] { detach(gateway.revokeLeftDevices()); };
  if (!deployment.system.caFile.isEmpty()) trustAuthority(deployment.system.caFile);
}

BackendControllers::~BackendControllers() = default;
