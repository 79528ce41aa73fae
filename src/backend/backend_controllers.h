#pragma once

#include <QCoroTask>
#include <QQmlEngine>
#include <functional>
#include <memory>

class ApiCheck;
class ApiExecutor;
class ApiStatusController;
struct Deployment;
class GatewayDevice;
class HttpClient;
class HttpRequestService;
class RemoteConfigService;
class SecureGatewayClient;
struct Services;
class XboardApiClient;

// The ways to the operator and to the rest of the world. Other folders take the ones that they need.
class BackendControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("api_status_controller.h")
  Q_PROPERTY(ApiStatusController *status READ shownStatus CONSTANT)

  struct Parts;
  const std::unique_ptr<Parts> m_parts;

 public:
  // The configuration that ships lies in the folder of `assets`.
  BackendControllers(const Services &services, const Deployment &deployment, const QString &assets,
                     std::function<QCoro::Task<bool>()> exportLogs);
  ~BackendControllers() override;

  HttpClient &connected;  // goes through the core while it runs
  HttpRequestService &requests;
  RemoteConfigService &config;
  ApiExecutor &executor;
  XboardApiClient &api;
  GatewayDevice &device;
  SecureGatewayClient &gateway;
  ApiCheck &check;
  ApiStatusController &status;

 private:
  ApiStatusController *shownStatus() const { return &status; }
};
