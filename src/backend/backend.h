#pragma once

#include "account_api.h"
#include "api_status_controller.h"
#include "gateway_client.h"
#include "http_request_service.h"

struct AppState;

// The ways out of the program, each built on those above it. Other folders take the ones that they need.
struct Backend {
  // The configuration that ships lies in the folder of `assets`.
  Backend(const AppState &state, Preferences &preferences, LocalSecretStore &secrets, ForegroundActionQueue &queue,
          const Deployment &deployment, const QString &assets, Dialogs &dialogs, ToastHost &toasts,
          ApiStatusController::ExportLogs exportLogs);

  HttpClient direct;     // never through the core
  HttpClient connected;  // through the core while it runs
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
