#include "network_services.h"

#include <QRegularExpression>

namespace {

QRegularExpression lines(const QString &pattern) {
  return QRegularExpression(pattern, QRegularExpression::MultilineOption);
}

const QString uuid = QStringLiteral("([0-9a-fA-F]{8}(?:-[0-9a-fA-F]{4}){3}-[0-9a-fA-F]{12})");

ActiveServices parseActiveServices(const QString &text) {
  static const auto primary = lines(R"(^\s*PrimaryService\s*:\s*)" + uuid + R"(\s*$)");
  static const auto location = lines(R"(^\s*CurrentSet\s*:\s*(\S+)\s*$)");
  static const auto service = lines(R"(= Setup:/Network/Service/)" + uuid + R"(\s*$)");
  ActiveServices services{.networkSetId = location.match(text).captured(1),
                          .primaryId = primary.match(text).captured(1)};
  for (const auto &match : service.globalMatch(text)) services.ids.append(match.captured(1));
  return services;
}

// Each answer is a dictionary, or says that there is none. Names keep the blanks that they begin or end with.
QHash<QString, QString> parseServiceNames(const QStringList &ids, const QString &text) {
  static const auto answerOrName = lines(R"(^(?:<dictionary> \{|  No such key|  UserDefinedName : (.*))$)");
  QHash<QString, QString> names;
  qsizetype answer = -1;
  for (const auto &match : answerOrName.globalMatch(text)) {
    if (!match.hasCaptured(1)) {
      ++answer;
    } else if (answer >= 0 && answer < ids.size()) {
      names.insert(ids[answer], match.captured(1));
    }
  }
  return names;
}

QStringList parseNetworkServiceList(const QString &text) {
  QStringList services = text.split('\n', Qt::SkipEmptyParts);
  services.removeIf([](const QString &line) { return line.startsWith("An asterisk ") || line.startsWith('*'); });
  return services;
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

QCoro::Task<std::optional<ActiveServices>> readActiveServices(NetworkTools &tools) {
  const auto text = co_await tools.scutil(
      {"show State:/Network/Global/IPv4", "show State:/Network/Global/IPv6", "show Setup:", "list"});
  if (!text) co_return {};
  const ActiveServices services = parseActiveServices(*text);
  if (services.networkSetId.isEmpty()) co_return {};
  co_return services;
}

QCoro::Task<std::optional<NetworkServices>> readNetworkServices(NetworkTools &tools) {
  const auto active = co_await readActiveServices(tools);
  if (!active) co_return {};
  QStringList questions;
  for (const QString &id : active->ids) questions.append("show Setup:/Network/Service/" + id);
  const auto names = co_await tools.scutil(questions);
  if (!names) co_return {};
  co_return NetworkServices{*active, parseServiceNames(active->ids, *names)};
}

QCoro::Task<std::optional<QStringList>> listEnabledServices(NetworkTools &tools) {
  const auto text = co_await tools.networksetup({"-listallnetworkservices"});
  co_return text ? std::optional(parseNetworkServiceList(*text)) : std::nullopt;
}

QCoro::Task<std::optional<QString>> readDefaultDevice(NetworkTools &tools) {
  const CommandOutcome route = co_await tools.run({"/sbin/route", "-n", "get", "default"});
  co_return route.result ? std::optional(parseDefaultRouteInterface(route.result->standardOutput)) : std::nullopt;
}

bool isTunnel(const QString &device) {
  return std::ranges::any_of(std::array{"utun", "ipsec", "ppp"},
                             [&](const char *kind) { return device.startsWith(kind); });
}

QCoro::Task<QString> findDefaultRouteService(NetworkTools &tools) {
  const auto route = co_await tools.ask({"/sbin/route", "-n", "get", "default"});
  const QString device = parseDefaultRouteInterface(route.value_or(QString()));
  if (device.isEmpty()) co_return {};
  const auto order = co_await tools.networksetup({"-listnetworkserviceorder"});
  co_return parseNetworkServiceOrder(order.value_or(QString())).value(device).service;
}

QHash<QString, HardwarePort> parseNetworkServiceOrder(const QString &text) {
  static const auto entry = lines(R"(^\((?:\d+\) (.+)|Hardware Port: (.*), Device: ([^,)]*)\)|\*\).*)$)");
  QHash<QString, HardwarePort> ports;
  QStringList devices;
  QString service;
  for (const auto &match : entry.globalMatch(text)) {
    const QString device = match.captured(3);
    if (!device.isEmpty() && !service.isEmpty()) {
      if (devices.contains(device)) {
        ports.remove(device);
      } else {
        ports.insert(device, {service, match.captured(2)});
      }
      devices.append(device);
    }
    service = match.captured(1);
  }
  return ports;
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
