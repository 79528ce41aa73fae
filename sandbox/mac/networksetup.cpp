#include <algorithm>
#include <charconv>

#include "tools.h"

namespace {

using Texts = std::vector<std::string>;

const Answer invalidParameters{4, "** Error: The parameters were not valid.\n"};

ProxyServer *proxyOf(NetworkService &service, const std::string &name) {
  if (name == "webproxy") return &service.web;
  if (name == "securewebproxy") return &service.secure;
  if (name == "socksfirewallproxy") return &service.socks;
  return nullptr;
}

Texts *listOf(NetworkService &service, const std::string &name) {
  if (name == "proxybypassdomains") return &service.bypass;
  if (name == "dnsservers") return &service.dns;
  return nullptr;
}

bool *switchOf(NetworkService &service, const std::string &name) {
  if (name == "proxyautodiscovery") return &service.discovery;
  if (name == "autoproxystate") return &service.pac.on;
  if (!name.ends_with("state")) return nullptr;
  ProxyServer *proxy = proxyOf(service, name.substr(0, name.size() - 5));
  return proxy ? &proxy->on : nullptr;
}

const std::string &nameOf(const NetworkService &service) {
  return service.translated ? *service.translated : service.name;
}

std::string enabledLine(bool on) { return on ? "Enabled: Yes\n" : "Enabled: No\n"; }

std::string proxyText(const ProxyServer &proxy) {
  return enabledLine(proxy.on) + "Server: " + proxy.server + "\nPort: " + std::to_string(proxy.port) +
         "\nAuthenticated Proxy Enabled: " + (proxy.user ? "1\n" : "0\n");
}

std::string listText(const Texts &entries, const std::string &what, const std::string &service) {
  if (entries.empty()) return "There aren't any " + what + " set on " + service + ".\n";
  std::string text;
  for (const std::string &entry : entries) text += entry + "\n";
  return text;
}

Answer get(const Mac &mac, NetworkService &service, const std::string &name) {
  if (const ProxyServer *proxy = proxyOf(service, name)) return {0, proxyText(*proxy)};
  if (name == "autoproxyurl")
    return {0, "URL: " + (service.pac.url.empty() ? "(null)" : service.pac.url) + "\n" + enabledLine(service.pac.on)};
  if (name == "proxyautodiscovery" && !mac.discoveryUnreadable)
    return {0, service.discovery ? "Auto Proxy Discovery: On\n" : "Auto Proxy Discovery: Off\n"};
  if (name == "proxybypassdomains") return {0, listText(service.bypass, "bypass domains", nameOf(service))};
  if (name == "dnsservers") return {0, listText(service.dns, "DNS Servers", nameOf(service))};
  return invalidParameters;
}

std::optional<int> portIn(const std::string &text) {
  int port = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), port);
  const bool valid = error == std::errc() && end == text.data() + text.size() && port >= 0 && port <= 65535;
  return valid ? std::optional(port) : std::nullopt;
}

// An address also switches its proxy on. Behind it may stand whether the proxy wants a password.
std::optional<ProxyServer> serverIn(const Texts &values) {
  const std::optional<int> port = values.size() >= 2 ? portIn(values[1]) : std::nullopt;
  if (!port) return {};
  const ProxyServer server{true, values[0], *port};
  if (values.size() == 2 || (values.size() == 3 && values[2] == "off")) return server;
  if (values.size() == 5 && values[2] == "on") return ProxyServer{true, values[0], *port, values[3], values[4]};
  return {};
}

Answer set(NetworkService &service, const std::string &name, const Texts &values) {
  ProxyServer *proxy = proxyOf(service, name);
  const std::optional<ProxyServer> server = serverIn(values);
  Texts *list = listOf(service, name);
  bool *state = switchOf(service, name);

  if (proxy && server)
    *proxy = *server;
  else if (name == "autoproxyurl" && values.size() == 1)
    service.pac = {true, values[0]};
  else if (state && (values == Texts{"on"} || values == Texts{"off"}))
    *state = values[0] == "on";
  else if (list && !values.empty())
    *list = values == Texts{"Empty"} ? Texts() : values;
  else
    return invalidParameters;
  return {};
}

std::string servicesText(const Mac &mac, bool inOrder) {
  std::string text = "An asterisk (*) denotes that a network service is disabled.\n";
  int number = 0;
  for (const NetworkService &service : mac.services) {
    ++number;
    if (inOrder)
      text += "(" + (service.enabled ? std::to_string(number) : "*") + ") " + nameOf(service) +
              "\n(Hardware Port: " + service.port + ", Device: " + service.device + ")\n\n";
    else
      text += (service.enabled ? "" : "*") + nameOf(service) + "\n";
  }
  return text;
}

}  // namespace

Answer tools::networksetup(Mac &mac, const Call &call) {
  const std::string command = call.arguments.empty() ? "" : call.arguments[0];
  if (command == "-listallnetworkservices") return {0, servicesText(mac, false)};
  if (command == "-listnetworkserviceorder") return {0, servicesText(mac, true)};

  const bool writes = command.starts_with("-set");
  if (writes && !mac.administrator && !call.asRoot) return {14, "** Error: Command requires admin privileges.\n"};
  if (call.arguments.size() < 2 || (!writes && !command.starts_with("-get"))) return invalidParameters;

  const std::string &name = call.arguments[1];
  const auto service = std::ranges::find(mac.services, name, nameOf);
  if (service == mac.services.end())
    return {4, name + " is not a recognized network service.\n" + invalidParameters.out};
  if (!writes) return get(mac, *service, command.substr(4));
  return set(*service, command.substr(4), {call.arguments.begin() + 2, call.arguments.end()});
}
