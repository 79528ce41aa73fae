#pragma once

#include <QTimer>

#include "clock.h"
#include "network_services.h"
#include "shared_task.h"

// What connects the computer with the world.
enum class Transport { wifi, ethernet, mobile, bluetooth, vpn, none };

// Looks every few seconds which networks the computer has, and tells when that changes.
class NetworkWatch : public QObject {
  Q_OBJECT
 public:
  explicit NetworkWatch(CommandRunner runner, Clock clock = &std::chrono::system_clock::now);

  void begin();
  QCoro::Task<> look();

 signals:
  void changed(const QList<Transport> &transports);

 private:
  void lookByItself();

  CommandRunner m_runner;
  Clock m_clock;
  QTimer m_timer;
  std::optional<QString> m_information;  // all that the system tells, since two networks may use the same device
  std::optional<std::chrono::system_clock::time_point> m_lastLook;
  bool m_hasSlept = false;  // and nobody was told yet
  StillWanted m_looks;
  SharedTask<> m_ownLook;  // on a Mac that is slow after waking it may last until after the next is due
};

QList<Transport> transportsOf(const QStringList &devices, const QList<HardwarePort> &ports);
// Whether there is a network below all tunnels, of which one may be ours.
bool hasPhysicalNetwork(const QList<Transport> &transports);

struct WifiName {
  bool isAllowed = true;  // the system may keep it to itself
  std::optional<QString> name;
  bool operator==(const WifiName &) const = default;
};
// None if that can't be known now.
QCoro::Task<std::optional<WifiName>> readWifiName(NetworkTools &tools);
WifiName parseWifiName(const QString &text);
