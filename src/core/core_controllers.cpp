#include "core_controllers.h"

#include <QCoreApplication>

#include "failure_type.h"

static QString besideProgram(const QString &name) { return QCoreApplication::applicationDirPath() + '/' + name; }

CoreControllers::CoreControllers(AppState &state, const WindowActivity &window, const AppPaths &paths,
                                 const CommandRunner &system, const CoreSurroundings &surroundings)
    : server(newCoreSocketPath()),
      host(server, besideProgram("TarsilCore")),
      client(server),
      api(host, client, paths),
      events(state, window, api, surroundings),
      control(state, paths, api, {besideProgram("assets/data"), system}, surroundings),
      memory(state, api) {
  removeForgottenSockets();
  QObject::connect(&client, &CoreRpcClient::eventReceived, &events, &CoreEvents::take);
  QObject::connect(&host, &CoreProcessHost::sessionFailed, &events, [this](const DesktopCoreFailure &failure) {
    const QString message = failure.cause ? failureText(failure.cause) : "core done";
    events.take({CoreEventType::crash, message});
  });
}

QCoro::Task<> CoreControllers::close() { co_await api.close(); }

void CoreControllers::kill() {
  host.kill();
  server.close();
}
