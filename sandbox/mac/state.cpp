#include "state.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <fstream>
#include <nlohmann/json.hpp>

using Json = nlohmann::ordered_json;

void eachField(ProxyServer &proxy, auto visit) {
  visit("on", proxy.on);
  visit("server", proxy.server);
  visit("port", proxy.port);
  visit("user", proxy.user);
  visit("password", proxy.password);
}

void eachField(AutomaticProxy &proxy, auto visit) {
  visit("on", proxy.on);
  visit("url", proxy.url);
}

void eachField(NetworkService &service, auto visit) {
  visit("name", service.name);
  visit("id", service.id);
  visit("port", service.port);
  visit("device", service.device);
  visit("enabled", service.enabled);
  visit("up", service.up);
  visit("web", service.web);
  visit("secure", service.secure);
  visit("socks", service.socks);
  visit("pac", service.pac);
  visit("discovery", service.discovery);
  visit("bypass", service.bypass);
  visit("dns", service.dns);
  visit("ssid", service.ssid);
  visit("translated", service.translated);
}

void eachField(PresetAnswer &answer, auto visit) {
  visit("exit", answer.exit);
  visit("out", answer.out);
  visit("err", answer.err);
  visit("wait", answer.wait);
}

void eachField(Mac &mac, auto visit) {
  visit("version", mac.version);
  visit("currentSet", mac.currentSet);
  visit("services", mac.services);
  visit("keychain", mac.keychain);
  visit("administrator", mac.administrator);
  visit("asksForEach", mac.asksForEach);
  visit("prompt", mac.prompt);
  visit("ownedByRoot", mac.ownedByRoot);
  visit("privileged", mac.privileged);
  visit("discoveryUnreadable", mac.discoveryUnreadable);
  visit("delay", mac.delay);
  visit("answers", mac.answers);
}

template <class T>
concept Record = requires(T record) {
  eachField(record, [](const char *, auto &) {});
};

template <class T>
void put(Json &into, const char *name, const T &field) {
  into[name] = field;
}
template <class T>
void put(Json &into, const char *name, const std::optional<T> &field) {
  if (field) into[name] = *field;
}

template <class T>
void take(const Json &from, T &field) {
  from.get_to(field);
}
template <class T>
void take(const Json &from, std::optional<T> &field) {
  field = from.get<T>();
}

template <Record T>
void to_json(Json &into, T record) {
  into = Json::object();
  eachField(record, [&](const char *name, const auto &field) { put(into, name, field); });
}

// What a person left out keeps its default; a key that nobody knows is a slip of the pen.
template <Record T>
void from_json(const Json &from, T &record) {
  std::map<std::string, Json> unknown = from;
  eachField(record, [&](const char *name, auto &field) {
    if (unknown.erase(name)) take(from[name], field);
  });
  if (!unknown.empty()) throw std::runtime_error("nothing is called \"" + unknown.begin()->first + "\"");
}

namespace {

Mac freshMac() {
  return {.services = {{.name = "Wi-Fi",
                        .id = "8E3A1C52-0B7D-4F16-A2C9-6D54E1F0B731",
                        .port = "Wi-Fi",
                        .device = "en0",
                        .up = true,
                        .ssid = "Home"},
                       {.name = "USB 10/100/1000 LAN",
                        .id = "2F90B6D4-7C1E-4A83-9D05-B3E87A46C210",
                        .port = "USB 10/100/1000 LAN",
                        .device = "en5"},
                       {.name = "Thunderbolt Bridge",
                        .id = "C47D05E9-3A68-4B2F-8E91-50F2D6B7A938",
                        .port = "Thunderbolt Bridge",
                        .device = "bridge0",
                        .enabled = false}}};
}

void check(const Mac &mac) {
  for (const NetworkService &service : mac.services)
    if (service.name.empty() || service.id.empty() || service.port.empty() || service.device.empty())
      throw std::runtime_error("a service needs name, id, port and device");
  if (mac.prompt != "grant" && mac.prompt != "cancel" && mac.prompt != "hang")
    throw std::runtime_error("\"prompt\" is grant, cancel or hang");
}

class Lock {
 public:
  explicit Lock(const std::filesystem::path &directory)
      : m_descriptor(open(directory.c_str(), O_RDONLY | O_DIRECTORY)) {
    if (m_descriptor < 0 || flock(m_descriptor, LOCK_EX) < 0)
      throw std::filesystem::filesystem_error("can't lock", directory, {errno, std::generic_category()});
  }
  ~Lock() { close(m_descriptor); }

 private:
  int m_descriptor;
};

}  // namespace

const NetworkService *primaryService(const Mac &mac) {
  for (const NetworkService &service : mac.services)
    if (service.enabled && service.up) return &service;
  return nullptr;
}

std::filesystem::path macDirectory() { return std::getenv("TARSIL_SANDBOX"); }

Mac readMac() {
  const std::filesystem::path file = macDirectory() / "mac.json";
  Mac mac = freshMac();
  std::ifstream stream(file);
  if (!stream) return mac;
  try {
    Json::parse(stream).get_to(mac);
    check(mac);
  } catch (const std::exception &error) {
    const std::string text = error.what();
    const size_t start = text.starts_with("[json") ? text.find("] ") + 2 : 0;
    throw std::runtime_error(file.string() + ": " + text.substr(start));
  }
  return mac;
}

void changeMac(const std::function<void(Mac &)> &change) {
  const Lock lock(macDirectory());
  const Mac before = readMac();
  Mac after = before;
  change(after);

  const std::filesystem::path file = macDirectory() / "mac.json", beside = macDirectory() / "mac.json.new";
  if (after == before && exists(file)) return;
  std::ofstream stream(beside);
  stream << Json(after).dump(2) << "\n";
  stream.close();
  if (!stream) throw std::runtime_error("can't write " + beside.string());
  rename(beside, file);
}
