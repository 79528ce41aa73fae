#include "network_services.h"

#include <QRegularExpression>

namespace {

QRegularExpression lines(const QString &pattern) {
  return QRegularExpression(pattern, QRegularExpression::MultilineOption);
}

const QString uuid = QStringLiteral("([0-9a-fA-F]{8}(?:-[0-9a-fA-F]{4}){3}-[0-9a-fA-F]{12})");

ActiveServices parseActiveServices(const QString &text) {
  static const auto primary = lines(R"(^\s*PrimaryService\s*:\s*)" + uuid + R"(\s*$)");
  static const auto device = lines(R"(^\s*PrimaryInterface\s*:\s*(\S+)\s*$)");
  static const auto location = lines(R"(^\s*CurrentSet\s*:\s*(\S+)\s*$)");
  static const auto service = lines(R"(= Setup:/Network/Service/)" + uuid + R"(\s*$)");
  ActiveServices services{.networkSetId = location.match(text).captured(1),
                          .primaryId = primary.match(text).captured(1),
                          .primaryDevice = device.match(text).captured(1)};
  for (const auto &match : service.globalMatch(text)) services.ids.append(match.captured(1));
  return services;
}

struct NamedService {
  QString id;
  QString name;
  QString device;
};

// `networksetup` translates what the system has named itself: "Ethernet" is "以太网" there. Then the device tells which
// service it is.
QHash<QString, QString> findNames(const QList<NamedService> &services, QList<HardwarePort> ports) {
  QHash<QString, QString> names;
  const auto find = [&](auto isSame) {
    for (const NamedService &service : services) {
      const auto isIt = [&](const HardwarePort &port) { return isSame(service, port); };
      if (names.contains(service.id) || std::ranges::count_if(ports, isIt) != 1) continue;
      const auto found = std::ranges::find_if(ports, isIt);
      names.insert(service.id, found->service);
      ports.erase(found);
    }
  };
  const auto hasName = [](const NamedService &service, const HardwarePort &port) {
    return service.name == port.service;
  };
  const auto hasDevice = [](const NamedService &service, const HardwarePort &port) {
    return service.device == port.device;
  };
  find([&](const auto &service, const auto &port) { return hasName(service, port) && hasDevice(service, port); });
  find(hasName);
  find([&](const auto &service, const auto &port) { return !port.device.isEmpty() && hasDevice(service, port); });
  for (const NamedService &service : services)
    if (!names.contains(service.id)) names.insert(service.id, service.name);
  return names;
}

QString parseDefaultRouteInterface(const QString &text) {
  static const auto interface = lines(R"(^\s*interface:\s*(\S+)\s*$)");
  return interface.match(text).captured(1);
}

}  // namespace

PlainFields ServiceIdentity::fields() {
  static const auto list = plainFields(Field{"networkSetId", &ServiceIdentity::networkSetId}.required(),
                                       Field{"serviceId", &ServiceIdentity::serviceId}.required());
  return list;
}
bool ServiceIdentity::operator==(const ServiceIdentity &) const = default;

std::optional<ServiceIdentity> NetworkServices::identityOf(const QString &name) const {
  const QStringList ids = names.keys(name);
  if (ids.size() != 1) return {};
  return ServiceIdentity{active.networkSetId, ids.first()};
}

QString NetworkServices::nameAt(const QString &device) const {
  if (device.isEmpty() || std::ranges::count(ports, device, &HardwarePort::device) != 1) return {};
  const QString name = std::ranges::find(ports, device, &HardwarePort::device)->service;
  return std::ranges::count(ports, name, &HardwarePort::service) == 1 ? name : QString();
}

QCoro::Task<std::optional<ActiveServices>> readActiveServices(NetworkTools &tools) {
  const auto text = co_await tools.scutil(
      {"show State:/Network/Global/IPv4", "show State:/Network/Global/IPv6", "show Setup:", "list"});
  if (!text) co_return {};
  const ActiveServices services = parseActiveServices(*text);
  if (services.networkSetId.isEmpty()) co_return {};
  co_return services;
}

QCoro::Task<std::optional<NetworkServices>> readNetworkServices(NetworkTools &tools,
                                                                std::optional<QStringList> neededIds) {
  auto order = tools.networksetup({"-listnetworkserviceorder"});  // meanwhile
  const auto active = co_await readActiveServices(tools);
  const auto ports = co_await order;
  if (!active || !ports) co_return {};
  NetworkServices services{.active = *active, .ports = parseNetworkServiceOrder(*ports)};
  const QString primary = services.nameAt(active->primaryDevice);
  const bool isEnough = neededIds && neededIds->count(active->primaryId) == neededIds->size();
  if (isEnough && !active->primaryId.isEmpty() && !primary.isEmpty()) {
    services.names.insert(active->primaryId, primary);
    co_return services;
  }

  QStringList questions;
  for (const QString &id : active->ids)
    for (const char *part : {"", "/Interface", "/Proxies"})
      questions.append("show Setup:/Network/Service/" + id + part);
  const auto text = co_await tools.scutil(questions);
  const QList<SystemEntries> answers = parseSystemEntries(text.value_or(QString()));
  if (answers.size() != questions.size()) co_return {};

  QList<NamedService> named;
  for (auto answer = answers.begin(); const QString &id : active->ids) {
    const QString name = answer++->value("UserDefinedName");
    named.append({id, name, answer++->value("DeviceName")});
    services.proxies.insert(id, *answer++);
  }
  services.names = findNames(named, services.ports);
  co_return services;
}

QCoro::Task<std::optional<PrimaryService>> readPrimaryService(NetworkTools &tools) {
  const auto services = co_await readNetworkServices(tools, QStringList());
  if (!services) co_return {};
  QString name = services->names.value(services->active.primaryId);
  // The system names none while a tunnel carries the traffic.
  if (services->active.primaryId.isEmpty())
    name = services->nameAt((co_await readDefaultDevice(tools)).value_or(QString()));
  const auto identity = services->identityOf(name);
  if (!identity) co_return {};
  co_return PrimaryService{name, *identity, services->active};
}

QCoro::Task<std::optional<QString>> readDefaultDevice(NetworkTools &tools) {
  const CommandOutcome route = co_await tools.run({"/sbin/route", "-n", "get", "default"});
  co_return route.result ? std::optional(parseDefaultRouteInterface(route.result->standardOutput)) : std::nullopt;
}

bool isTunnel(const QString &device) {
  return std::ranges::any_of(std::array{"utun", "ipsec", "ppp"},
                             [&](const char *kind) { return device.startsWith(kind); });
}

QList<HardwarePort> parseNetworkServiceOrder(const QString &text) {
  static const auto entry = lines(R"(^\((?:\d+\) (.+)|Hardware Port: (.*), Device: ([^,)]*)\)|\*\).*)$)");
  QList<HardwarePort> ports;
  QString service;
  for (const auto &match : entry.globalMatch(text)) {
    if (match.hasCaptured(2) && !service.isEmpty()) ports.append({service, match.captured(2), match.captured(3)});
    service = match.captured(1);
  }
  return ports;
}

QList<SystemEntries> parseSystemEntries(const QString &text) {
  // Below the entries stand lists, and the settings of single interfaces. Names keep the blanks that they begin or end
  // with.
  static const auto line = lines(R"(^(?:<dictionary> \{|  No such key|  (\w+) : (.*))$)");
  QList<SystemEntries> answers;
  for (const auto &match : line.globalMatch(text)) {
    if (!match.hasCaptured(1)) {
      answers.append(SystemEntries());
    } else if (!answers.isEmpty()) {
      answers.last().insert(match.captured(1), match.captured(2));
    }
  }
  return answers;
}

QHash<QString, QString> parseKeyValueLines(const QString &text) {
  QHash<QString, QString> values;
  for (const QString &line : text.split('\n'))
    if (const auto colon = line.indexOf(':'); colon > 0)
      values.insert(line.left(colon).trimmed(), line.mid(colon + 1).trimmed());
  return values;
}

QStringList parseEntries(const QString &text) {
  if (text.startsWith("There aren't any ")) return {};
  QStringList entries = text.split('\n');
  for (QString &entry : entries) entry = entry.trimmed();
  entries.removeAll(QString());
  return entries;
}
