#include "system_controllers.h"

#include <QCoreApplication>
#include <QDir>

#include "failures.h"

static QString changesPath(const AppPaths &paths) { return paths.homeDirectoryPath() + "/system_proxy.json"; }

SystemControllers::SystemControllers(AppState &state, const CoreProcessHost &core, const AppPaths &paths,
                                     PreferenceStore &store, const CommandRunner &system,
                                     const Deployment::System &deployment, const WindowActivity &window,
                                     ForegroundActionQueue &foreground, Dialogs &dialogs, ToastHost &toasts,
                                     const SystemSurroundings &surroundings)
    : proxy(system, changesPath(paths)),
      proxyController(state, proxy, toasts, surroundings.connection,
                      [this](DesktopProxyFailure failure) { return proxyFailures.showFailure(failure); }),
      proxyFailures(state, store, dialogs,
                    {.connection = surroundings.connection,
                     .cleanUpProxy = [this](Wanted wanted) { return proxyController.recoveryCleanup(wanted); },
                     .exportDiagnostics = surroundings.exportDiagnostics}),
      tun(state, {.authorize = [&core, system] { return authorizeCoreExecutable(system, core.executable()); },
                  .session = [&core] { return core.session().value_or(CoreSession()).token; }}),
      dns(system, store, deployment.fallbackDns),
      networkWatch(system),
      network(state, system, dns, foreground, surroundings.handlePhysicalAvailability),
      actions(state, store, launchAgent(QDir::homePath(), QCoreApplication::applicationFilePath())),
      launchAtLoginRow(state, actions),
      m_state(state),
      m_window(window) {}

void SystemControllers::begin() {
  proxyController.begin();
  m_state.autoSetSystemDnsStateProvider.follow(&dns, [this](const std::tuple<bool, bool> &wanted) {
    const auto [tunCarriesTraffic, isSetByUser] = wanted;
    detach(dns.setEnabled(tunCarriesTraffic && isSetByUser));
  });
  QObject::connect(&networkWatch, &NetworkWatch::changed, &network, &NetworkReactions::onConnectivityChanged);
  QObject::connect(&networkWatch, &NetworkWatch::changed, &proxyController,
                   [this] { detach(proxyController.restoreRest()); });
  networkWatch.begin();
  detach(refreshLaunchAtLogin());
  m_window.focusedProvider.listen(&network, [this](bool, bool focused) {
    if (focused) lookAgain();
  });
}

void SystemControllers::lookAgain() {
  detach(dns.resync());
  detach(network.refreshWifiName());
  detach(refreshLaunchAtLogin());
}

QCoro::Task<> SystemControllers::refreshLaunchAtLogin() {
  try {
    co_await actions.refreshLaunchAtLogin();
  } catch (const AutoLaunchException &failure) {
    diagEvent("autostart.refresh.failed", {{"code", failure.code()}});
  }
}

QCoro::Task<> SystemControllers::restoreNetwork(QString reason) {
  const SharedResult<> dnsRestored(dns.shutdown());
  const auto proxyRestored = co_await outcomeOf(proxyController.shutDown(reason));
  co_await dnsRestored.join();
  proxyRestored.get();
}

void SystemControllers::resume() {
  dns.resume();
  proxyController.resume();
}

QCoro::Task<ProxyCleanup> clearLocalProxy(CommandRunner system, AppPaths paths, int port) {
  SystemProxy proxy(system, changesPath(paths));
  const SystemProxyOperationResult result = co_await proxy.stop(port);
  co_return {.done = result.success, .stage = result.stage, .errorCode = result.systemError};
}
