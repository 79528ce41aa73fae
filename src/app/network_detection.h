#pragma once

#include <QTimer>

#include "keyed_timers.h"
#include "records/view_states.h"

struct AppState;
class WindowActivity;

// Keeps `networkDetectionProvider` up to date: the address under which the world sees this computer, with the
// connection and without it.
class NetworkDetection : public QObject {
  Q_OBJECT
 public:
  // Ends with its owner.
  using Lookup = std::function<QCoro::Task<std::optional<IpInfo>>(QObject *owner)>;

  NetworkDetection(AppState &state, const WindowActivity &window, Lookup lookup);

  // Does nothing if what is known still holds.
  QCoro::Task<> runCheckIp();

 private:
  void publish(bool isLoading, std::optional<IpInfo> info = {});

  AppState &m_state;
  const Lookup m_lookup;
  Debouncer<> m_later;
  std::unique_ptr<QObject> m_running;  // owns the requests
  std::optional<bool> m_wasConnected;  // at the latest lookup
  QTimer m_pause;
};
