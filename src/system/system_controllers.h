#pragma once

#include <QQmlEngine>
#include <memory>

#include "connection_control.h"

class AppPaths;
class CommandRunner;
class CoreProcessHost;
class DesktopProxyActionNotifier;
class LaunchAtLoginRowController;
class NetworkWatch;
class PreferenceStore;
struct ProxyCleanup;
struct Services;
class SystemActionNotifier;
class SystemProxyController;
class TunAuthorization;

// What the system's side needs of others.
struct SystemSurroundings {
  ConnectionControl connection;
  // Tells the connection whether there is a network at all; it recovers by itself when one comes back.
  std::function<QCoro::Task<>(bool available)> handlePhysicalAvailability = [](bool) -> QCoro::Task<> { co_return; };
  std::function<QCoro::Task<bool>()> exportDiagnostics;
};

// All that the program does with the computer's own settings.
class SystemControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("launch_at_login_row_controller.h")
  Q_PROPERTY(LaunchAtLoginRowController *launchAtLogin READ launchAtLogin CONSTANT)

  struct Parts;
  const std::unique_ptr<Parts> m_parts;

 public:
  SystemControllers(const Services &services, const CoreProcessHost &core, const AppPaths &paths,
                    PreferenceStore &store, const CommandRunner &system, const QString &fallbackDns,
                    const SystemSurroundings &surroundings);
  ~SystemControllers() override;

  // Follows the program's state from here on, and repairs what an earlier run left behind.
  void begin();

  // For the end of the program or of a session, which the reason names: proxy and DNS as the user had them. Throws when
  // the proxy can't be restored. From then on they are left alone, until resume(), which tells the user what he has
  // refused if the caller doesn't.
  QCoro::Task<> restoreNetwork(QString reason);
  void resume(bool isToldOfRefusal = false);
  bool isAskingForPassword() const;
  // Whether anything still leads to the local port; throws when it does or that can't be known.
  QCoro::Task<> checkResidual(QString reason);

  SystemProxyController &proxyController;
  DesktopProxyActionNotifier &proxyFailures;
  TunAuthorization &tun;
  NetworkWatch &networkWatch;
  SystemActionNotifier &actions;

 private:
  LaunchAtLoginRowController *launchAtLogin() const;
  // The user may have changed something in the system's settings meanwhile.
  void lookAgain();
  QCoro::Task<> refreshLaunchAtLogin();
};

// For settings that move to another port: switches off what still leads to the former one.
QCoro::Task<ProxyCleanup> clearLocalProxy(CommandRunner system, AppPaths paths, int port);

// For a start that fails: gives the system proxy back that an earlier run of the program has left behind.
QCoro::Task<> restoreSystemProxy(CommandRunner system, AppPaths paths);
