#pragma once

#include <QHostAddress>

#include "foreground_action_queue.h"
#include "network_watch.h"
#include "system_dns.h"

struct AppState;

// What the program does when the computer's network changes.
class NetworkReactions : public QObject {
  Q_OBJECT
 public:
  // Tells the connection whether there is a network at all; it recovers by itself when one comes back.
  using HandlePhysicalAvailability = std::function<QCoro::Task<>(bool available)>;

  NetworkReactions(AppState &state, CommandRunner runner, SystemDnsOverride &dns, ForegroundActionQueue &foreground,
                   HandlePhysicalAvailability handlePhysicalAvailability);

  void onConnectivityChanged(const QList<Transport> &transports);

  // The name of the present Wi-Fi, on which the user may want no connection. Asked again when the program comes to the
  // front, since the user may have allowed it meanwhile.
  QCoro::Task<> refreshWifiName();
  QCoro::Task<> refreshLocalIp();

 private:
  AppState &m_state;
  CommandRunner m_runner;
  SystemDnsOverride &m_dns;
  ForegroundActionQueue &m_foreground;
  HandlePhysicalAvailability m_handlePhysicalAvailability;
  bool m_hadVpn = false;
  bool m_hasWifi = false;
  StillWanted m_wifiReads;
  StillWanted m_ipReads;
};

struct LocalInterface {
  QString name;
  QList<QHostAddress> addresses;
};
// The address by which others in the local network reach the computer; empty if there is none.
QString preferredLocalIp(QList<LocalInterface> interfaces);
