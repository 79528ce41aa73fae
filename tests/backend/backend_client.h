#pragma once

#include "../state/program_home.h"
#include "account_api.h"
#include "api_check.h"
#include "app_state.h"
#include "backend_controllers.h"
#include "deployment.h"
#include "dialogs.h"
#include "gateway_client.h"
#include "sandbox_backend.h"
#include "toast_host.h"

// The whole way to the operator, as a program on a computer of its own has it.
struct BackendClient {
  explicit BackendClient(const Deployment &deployment,
                         std::shared_ptr<const ProgramHome> disk = std::make_shared<const ProgramHome>())
      : disk(disk),
        home(*disk),
        backend(state, preferences, secrets, queue, deployment, assetsOf(deployment), dialogs, toasts,
                []() -> QCoro::Task<bool> { co_return true; }) {}
  ~BackendClient() { resultOf(preferences.pendingWrites()); }

  // What ships with the program, for when the operator's configuration takes its time.
  static QString assetsOf(const Deployment &deployment) {
    return QFileInfo(deployment.system.caFile).path() + "/assets";
  }
  // The host that served an account last.
  QUrl host() { return resultOf(backend.api.candidates())[0]; }

  std::shared_ptr<const ProgramHome> disk;  // for another start on the same computer
  const ProgramHome &home;
  AppState state{Config()};
  Preferences preferences{home.paths()};
  LocalSecretStore secrets{home.paths()};
  ForegroundActionQueue queue;
  Dialogs dialogs;
  ToastHost toasts;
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
