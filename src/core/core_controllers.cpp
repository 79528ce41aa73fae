#include "core_controllers.h"

#include "app_state.h"
#include "connection.h"
#include "core_control.h"
#include "core_events.h"
#include "core_inputs.h"
#include "failure_type.h"
#include "forgotten_core.h"
#include "memory_poller.h"

// Each is made of those before it.
struct CoreControllers::Parts {
  Parts(AppState &state, AppDatabase &database, ProfileList &profiles, const AppPaths &paths,
        const CommandRunner &system, const QString &defaultTestUrl, const CoreSurroundings &surroundings)
      : paths(paths),
        system(system),
        server(newCoreSocketPath()),
        host(server, shippedProgram("TarsilCore")),
        client(server),
        api(host, client, paths),
        groups(state, api),
        events(state, api, groups, surroundings),
        control(state, paths, api, {shippedFile("assets/data"), system}, surroundings),
        inputs(state, paths, OverrideScripts(paths), defaultTestUrl, [this](qint64 id) { return api.getConfig(id); }),
        connection({state, database, profiles, this->paths, api, control, groups, inputs, surroundings}),
        memory(state, api) {}

  QString processNote() const { return paths.homeDirectoryPath() + "/core_process"; }

  const AppPaths paths;
  const CommandRunner system;
  IpcServer server;
  CoreProcessHost host;
  CoreRpcClient client;
  CoreApi api;
  CoreGroups groups;
  CoreEvents events;
  CoreActionController control;
  CoreInputs inputs;
  SetupActionController connection;
  MemoryPoller memory;
};

CoreControllers::CoreControllers(AppState &state, AppDatabase &database, ProfileList &profiles, const AppPaths &paths,
                                 const CommandRunner &system, const QString &defaultTestUrl,
                                 const CoreSurroundings &surroundings)
    : m_parts(std::make_unique<Parts>(state, database, profiles, paths, system, defaultTestUrl, surroundings)),
      host(m_parts->host),
      api(m_parts->api),
      control(m_parts->control),
      groups(m_parts->groups),
      connection(m_parts->connection),
      memory(m_parts->memory) {
  removeForgottenSockets();
  QObject::connect(&host, &CoreProcessHost::processStarted,
                   [path = m_parts->processNote()](qint64 process) { noteCoreProcess(path, process); });
  CoreEvents &events = m_parts->events;
  QObject::connect(&m_parts->client, &CoreRpcClient::eventReceived, &events, [this, &events](const CoreEvent &event) {
    // One that lives on would leave its port open.
    if (event.type == CoreEventType::crash && host.session())
      host.giveUp("core_crashed", jsonToText(event.data));
    else
      events.take(event);
  });
  QObject::connect(&host, &CoreProcessHost::sessionFailed, &events, [&events](const DesktopCoreFailure &failure) {
    const QString message = failure.cause ? failureText(failure.cause) : "core done";
    events.take({CoreEventType::crash, message});
  });
}

CoreControllers::~CoreControllers() = default;

QCoro::Task<> CoreControllers::begin() {
  const auto ended = co_await outcomeOf(endForgottenCore(m_parts->processNote(), m_parts->system, host.executable()));
  if (ended.failure) appLog("a forgotten core can't be ended: " + failureText(ended.failure), LogLevel::warning);
  co_await control.startAndInitialize();
  co_await connection.applyStartupConfiguration();
}

QCoro::Task<> CoreControllers::close() { co_await api.close(); }

void CoreControllers::kill() {
  host.kill();
  m_parts->server.close();
}
