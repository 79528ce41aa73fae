#include "core_controllers.h"

#include <QCoreApplication>

#include "core_control.h"
#include "core_events.h"
#include "failure_type.h"
#include "memory_poller.h"

static QString besideProgram(const QString &name) { return QCoreApplication::applicationDirPath() + '/' + name; }

// Each is made of those before it.
struct CoreControllers::Parts {
  Parts(AppState &state, const WindowActivity &window, const AppPaths &paths, const CommandRunner &system,
        const CoreSurroundings &surroundings)
      : server(newCoreSocketPath()),
        host(server, besideProgram("TarsilCore")),
        client(server),
        api(host, client, paths),
        events(state, window, api, surroundings),
        control(state, paths, api, {besideProgram("assets/data"), system}, surroundings),
        memory(state, api) {}

  IpcServer server;
  CoreProcessHost host;
  CoreRpcClient client;
  CoreApi api;
  CoreEvents events;
  CoreActionController control;
  MemoryPoller memory;
};

CoreControllers::CoreControllers(AppState &state, const WindowActivity &window, const AppPaths &paths,
                                 const CommandRunner &system, const CoreSurroundings &surroundings)
    : m_parts(std::make_unique<Parts>(state, window, paths, system, surroundings)),
      host(m_parts->host),
      api(m_parts->api),
      control(m_parts->control),
      memory(m_parts->memory) {
  removeForgottenSockets();
  CoreEvents &events = m_parts->events;
  QObject::connect(&m_parts->client, &CoreRpcClient::eventReceived, &events, &CoreEvents::take);
  QObject::connect(&host, &CoreProcessHost::sessionFailed, &events, [&events](const DesktopCoreFailure &failure) {
    const QString message = failure.cause ? failureText(failure.cause) : "core done";
    events.take({CoreEventType::crash, message});
  });
}

CoreControllers::~CoreControllers() = default;

void CoreControllers::begin() { detach(control.startAndInitialize()); }

QCoro::Task<> CoreControllers::close() { co_await api.close(); }

void CoreControllers::kill() {
  host.kill();
  m_parts->server.close();
}
