#include "network_detection.h"

#include "app_state.h"
#include "window_activity.h"

using namespace std::chrono_literals;

NetworkDetection::NetworkDetection(AppState &state, const WindowActivity &window, Lookup lookup)
    : m_state(state), m_lookup(std::move(lookup)) {
  m_pause.setSingleShot(true);
  m_pause.setInterval(2s);
  m_pause.callOnTimeout(this, [this] { publish(false); });
  state.checkIpProvider.listen(this, [this](const auto &, const std::tuple<bool, int, bool> &next) {
    const auto [isStarted, number, isShown] = next;
    if (isStarted && isShown)
      m_later.call(
          "checkIp", [this] { detach(runCheckIp()); }, 300ms);
  });
  window.activeProvider.listen(this, [this](bool, bool active) {
    const NetworkDetectionState &known = m_state.networkDetectionProvider.read();
    if (active && !known.ipInfo && !known.isLoading) detach(runCheckIp());
  });
}

QCoro::Task<> NetworkDetection::runCheckIp() {
  const bool isConnected = m_state.isStartProvider.read();
  const bool isKnown = m_wasConnected == false && m_state.networkDetectionProvider.read().ipInfo;
  if (!m_state.initProvider.read() || (!isConnected && isKnown)) co_return;

  m_pause.stop();
  m_running = std::make_unique<QObject>();
  m_wasConnected = isConnected;
  appLog("checkIp start");
  publish(true);
  const QPointer<QObject> running = m_running.get();
  const auto info = co_await whileWanted([=] { return bool(running); }, m_lookup(m_running.get()));
  appLog("checkIp res: " + (info ? toText(*info) : "null"));
  publish(!info, info);
  if (!info) m_pause.start();  // an answer that came at once would make the card flicker
}

void NetworkDetection::publish(bool isLoading, std::optional<IpInfo> info) {
  m_state.networkDetectionProvider.update([&](NetworkDetectionState &known) {
    known.isLoading = isLoading;
    known.ipInfo = info;
    if (info && m_wasConnected == false) known.originIpInfo = info;
  });
}
