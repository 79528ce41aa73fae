#include "network_watch.h"

#include <QRegularExpression>

using namespace std::chrono_literals;

namespace {

constexpr auto interval = 3s;
constexpr auto sleepAfter = interval + 10s;

Transport transportOf(const QString &device, const QList<HardwarePort> &ports) {
  if (isTunnel(device)) return Transport::vpn;
  const auto known = std::ranges::find(ports, device, &HardwarePort::device);
  const QString port = known == ports.end() ? QString() : known->port;
  if (port == "Wi-Fi") return Transport::wifi;
  if (port.contains("Bluetooth")) return Transport::bluetooth;
  if (port.contains("iPhone") || port.contains("iPad")) return Transport::mobile;
  return Transport::ethernet;
}

// The devices that are connected, as "en0".
QStringList parseActiveDevices(const QString &text) {
  static const QRegularExpression list("^Network interfaces:(.*)$", QRegularExpression::MultilineOption);
  return list.match(text).captured(1).split(' ', Qt::SkipEmptyParts);
}

}  // namespace

NetworkWatch::NetworkWatch(CommandRunner runner, Clock clock) : m_runner(runner), m_clock(std::move(clock)) {
  m_timer.setInterval(interval);
  m_timer.callOnTimeout(this, [this] { lookByItself(); });
}

void NetworkWatch::begin() {
  m_timer.start();
  lookByItself();
}

void NetworkWatch::lookByItself() {
  detach(m_ownLook.run([this] { return look(); }));
}

QCoro::Task<> NetworkWatch::look() {
  const Wanted wanted = m_looks.begin();
  const auto now = m_clock();
  m_hasSlept |= m_lastLook && now - *m_lastLook > sleepAfter;
  m_lastLook = now;

  NetworkTools tools(m_runner, interval, wanted);
  const auto text = co_await tools.ask({"/usr/sbin/scutil", "--nwi"});
  if (!text) co_return;
  if (text == m_information && !m_hasSlept) co_return;
  const auto order = co_await tools.networksetup({"-listnetworkserviceorder"});
  if (!order) co_return;
  m_information = text;
  if (std::exchange(m_hasSlept, false)) emit changed({Transport::none});
  emit changed(transportsOf(parseActiveDevices(*text), parseNetworkServiceOrder(*order)));
}

QList<Transport> transportsOf(const QStringList &devices, const QList<HardwarePort> &ports) {
  QList<Transport> transports;
  for (const QString &device : devices)
    if (const Transport transport = transportOf(device, ports); !transports.contains(transport))
      transports.append(transport);
  return transports.isEmpty() ? QList{Transport::none} : transports;
}

bool hasPhysicalNetwork(const QList<Transport> &transports) {
  return std::any_of(transports.begin(), transports.end(),
                     [](Transport transport) { return transport != Transport::vpn && transport != Transport::none; });
}

QCoro::Task<std::optional<WifiName>> readWifiName(NetworkTools &tools) {
  const auto order = co_await tools.networksetup({"-listnetworkserviceorder"});
  if (!order) co_return {};
  const auto ports = parseNetworkServiceOrder(*order);
  const auto wifi = std::ranges::find(ports, "Wi-Fi", &HardwarePort::port);
  if (wifi == ports.end()) co_return WifiName();
  const auto summary = co_await tools.ask({"/usr/sbin/ipconfig", "getsummary", wifi->device});
  co_return summary ? std::optional(parseWifiName(*summary)) : std::nullopt;
}

WifiName parseWifiName(const QString &text) {
  static const QRegularExpression line("^ +SSID : (.*)$", QRegularExpression::MultilineOption);
  const auto found = line.match(text);
  if (!found.hasMatch()) return {};
  if (found.captured(1) == "<redacted>") return {.isAllowed = false};
  return {.name = found.captured(1)};
}
