#pragma once

#include "../widgets/test_services.h"
#include "account_api.h"
#include "api_check.h"
#include "backend_controllers.h"
#include "deployment.h"
#include "gateway_client.h"
#include "sandbox_backend.h"

// The whole way to the operator.
struct BackendClient : TestProgram {
  explicit BackendClient(const Deployment &deployment,
                         std::shared_ptr<const ProgramHome> disk = std::make_shared<const ProgramHome>())
      : TestProgram(std::move(disk)),
        backend(services, deployment, assetsOf(deployment), []() -> QCoro::Task<bool> { co_return true; }) {}

  // What ships with the program, for when the operator's configuration takes its time.
  static QString assetsOf(const Deployment &deployment) {
    return QFileInfo(deployment.system.caFile).path() + "/assets";
  }
  // The host that served an account last.
  QUrl host() { return resultOf(backend.api.candidates())[0]; }

  BackendControllers backend;
};

// "" if the task succeeds.
template <class Task>
QString gatewayCodeOf(Task task) {
  try {
    resultOf(std::move(task));
    return {};
  } catch (const SubscriptionV2Exception &failure) {
    return failure.code();
  }
}
