#pragma once

#include "config_loader.h"
#include "core_controllers.h"
#include "deployment.h"
#include "desktop_proxy_action_notifier.h"
#include "launch_at_login_row_controller.h"
#include "network_reactions.h"
#include "system_proxy_controller.h"
#include "tun_authorization.h"
#include "window_activity.h"

// What the system's side needs of others.
struct SystemSurroundings {
  ConnectionControl connection;
  NetworkReactions::HandlePhysicalAvailability handlePhysicalAvailability = [](bool) -> QCoro::Task<> { co_return; };
  std::function<QCoro::Task<bool>()> exportDiagnostics;
};

// All that the program does with the computer's own settings, each part made of those before it.
class SystemControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(LaunchAtLoginRowController *launchAtLogin READ launchAtLogin CONSTANT)

 public:
  SystemControllers(AppState &state, const CoreProcessHost &core, const AppPaths &paths, PreferenceStore &store,
                    const CommandRunner &system, const Deployment::System &deployment, const WindowActivity &window,
                    ForegroundActionQueue &foreground, Dialogs &dialogs, ToastHost &toasts,
                    const SystemSurroundings &surroundings);

  // Follows the program's state from here on, and repairs what an earlier run left behind.
  void begin();

  // For the end of the program or of a session, which the reason names: proxy and DNS as the user had them. Throws when
  // the proxy can't be restored. From then on they are left alone, until resume().
  QCoro::Task<> restoreNetwork(QString reason);
  void resume();

  LaunchAtLoginRowController *launchAtLogin() { return &launchAtLoginRow; }

  SystemProxy proxy;
  SystemProxyController proxyController;
  DesktopProxyActionNotifier proxyFailures;
  TunAuthorization tun;
  SystemDnsOverride dns;
  NetworkWatch networkWatch;
  NetworkReactions network;
  SystemActionNotifier actions;
  LaunchAtLoginRowController launchAtLoginRow;

 private:
  // The user may have changed something in the system's settings meanwhile.
  void lookAgain();
  QCoro::Task<> refreshLaunchAtLogin();

  AppState &m_state;
  const WindowActivity &m_window;
};

// For settings that move to another port: switches off what still leads to the former one.
QCoro::Task<ProxyCleanup> clearLocalProxy(CommandRunner system, AppPaths paths, int port);
