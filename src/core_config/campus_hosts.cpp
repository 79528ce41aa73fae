#include "campus_hosts.h"

#include <QRegularExpression>

#include "ip_address.h"
#include "latency_test_urls.h"
#include "records/app_settings.h"

namespace {

using Hosts = OrderedMap<QString, QString>;

OrderedMap<QString, QString> chosenHosts(const AppSettingProps &settings) {
  return settings.campusHostsByOperator.value(settings.campusOperator);
}

struct HostLine {
  QString host;
  QString address;
};

// As in a hosts file: "203.0.113.7 node.example.com".
std::optional<HostLine> parseCampusHostLine(const Json &line) {
  static const QRegularExpression space("\\s+", QRegularExpression::UseUnicodePropertiesOption);
  if (!line.is_string()) return {};
  const QStringList parts = jsonToText(line).split(space, Qt::SkipEmptyParts);
  if (parts.size() != 2 || !ipv4FromText(parts[0])) return {};
  const QString host = parts[1].toLower();
  if (host.contains("..") || webHost("https://" + host) != host) return {};
  return HostLine{host, parts[0]};
}

QList<HostLine> parseCampusHostLines(const Json &lines) {
  QList<HostLine> parsed;
  if (!lines.is_array()) return parsed;
  for (const Json &line : lines)
    if (const auto entry = parseCampusHostLine(line)) parsed.append(*entry);
  return parsed;
}

CampusHosts parseCampusHostsByOperator(const Json &operators) {
  CampusHosts hosts;
  for (const auto &[name, lines] : operators.items()) {
    Hosts table;
    for (const auto &[host, address] : parseCampusHostLines(lines)) table.insert(host, address);
    const QString key = QString::fromStdString(name);
    if (!table.isEmpty() && !key.trimmed().isEmpty()) hosts.insert(key, table);
  }
  return hosts;
}

// One list for all routes: the first address of each host belongs to the first route, the second to the next.
CampusHosts parseCampusHostsList(const Json &lines) {
  static const QStringList names{"telecom", "unicom", "mobile"};
  CampusHosts hosts;
  QHash<QString, int> seen;
  for (const auto &[host, address] : parseCampusHostLines(lines)) {
    const int route = seen[host]++;
    const QString name = route < names.size() ? names[route] : QStringLiteral("line_%1").arg(route + 1);
    Hosts table = hosts.value(name);
    table.insert(host, address);
    hosts.insert(name, table);
  }
  return hosts;
}

}  // namespace

CampusNetworkConfig CampusNetworkConfig::fromJson(const Json &content) {
  if (!content.is_object()) throw FormatError("Invalid campus network config");
  CampusHosts hosts;
  if (const auto operators = content.find("campusHostsByOperator"); operators != content.end()) {
    if (!operators->is_object()) throw FormatError("Invalid campus network lines");
    if (operators->empty()) return {};
    hosts = parseCampusHostsByOperator(*operators);
  } else if (const auto lines = content.find("campusHosts"); lines != content.end()) {
    if (lines->is_array() && lines->empty()) return {};
    hosts = parseCampusHostsList(*lines);
  }
  if (hosts.isEmpty()) throw FormatError("Campus network config is incomplete");
  return {hosts};
}

QStringList campusOperatorsWithHosts(const CampusHosts &hosts) {
  QStringList operators;
  for (const auto &[name, table] : hosts)
    if (!table.isEmpty()) operators.append(name);
  return operators;
}

QString effectiveCampusOperator(const QString &chosen, const CampusHosts &hosts) {
  const QStringList operators = campusOperatorsWithHosts(hosts);
  return operators.contains(chosen) ? chosen : operators.value(0);
}

void applyCampusNetworkConfig(AppSettingProps &settings, const CampusNetworkConfig &config) {
  settings.campusHostsByOperator = config.hostsByOperator;
  settings.campusOperator = effectiveCampusOperator(settings.campusOperator, config.hostsByOperator);
  settings.campusNetworkEnabled &= !settings.campusOperator.isEmpty();
}

bool isCampusNetworkActive(const AppSettingProps &settings) {
  return settings.campusNetworkEnabled && !chosenHosts(settings).isEmpty();
}

PatchClashConfig applyCampusNetworkOverride(PatchClashConfig patch, const AppSettingProps &settings) {
  if (!isCampusNetworkActive(settings)) return patch;
  for (const auto &[host, address] : chosenHosts(settings)) patch.hosts.insert(host, address);
  patch.dns.enable = true;
  patch.dns.useHosts = true;
  return patch;
}
