#include "dns_section.h"

#include <QRegularExpression>

#include "document_parts.h"

namespace {

// The user's filter may name rule sets, as "rule-set:ads,own", that only another subscription has.
QStringList withoutMissingRuleSets(QStringList filter, Json &document) {
  const QString kind = "rule-set:";
  for (QString &entry : filter) {
    if (!entry.startsWith(kind, Qt::CaseInsensitive)) continue;
    QStringList names = entry.mid(kind.size()).split(',');
    names.removeIf([&](const QString &name) { return !hasRuleSet(document, name); });
    entry = names.isEmpty() ? QString() : kind + names.join(',');
  }
  filter.removeAll(QString());
  return filter;
}

Json buildDnsSection(const Dns &settings, Json &document) {
  Json section = settings;
  section["fake-ip-filter"] = withoutMissingRuleSets(settings.fakeIpFilter, document);
  for (Json &servers : section["nameserver-policy"]) servers = addressesFromText(jsonToText(servers));
  return section;
}

void appendSystemResolver(Json &dns) {
  Json &servers = madeListIn(dns, "nameserver");
  const Json resolver = systemResolver;
  if (std::find(servers.begin(), servers.end(), resolver) == servers.end()) servers.push_back(resolver);
}

// In rule mode the filter holds rules, else names.
QStringList fakeIpFilterToRules(const QStringList &filter, bool ruleMode) {
  static const QStringList localNames{"localhost", "*.localhost", "*.local", "*.localdomain", "*.lan", "*.home.arpa"};
  QStringList entries;
  if (ruleMode) {
    for (const QString &name : localNames)
      entries.append((name.contains('*') ? "DOMAIN-WILDCARD," : "DOMAIN,") + name + ",real-ip");
    entries += filter;
  } else {
    entries = filter + localNames;
  }
  entries.removeDuplicates();
  return entries;
}

}  // namespace

Json addressesFromText(const QString &text) {
  static const QRegularExpression separators("[, ;]+");
  const QStringList addresses = text.split(separators, Qt::SkipEmptyParts);
  return addresses.size() > 1 ? Json(addresses) : Json(text);
}

void writeDnsSection(Json &document, const Dns &settings, DnsChoice choice) {
  Json &dns = madeMapIn(document, "dns");
  const Json *enable = valueIn(dns, "enable");
  const bool profileHasDns = enable && enable->is_boolean() && enable->get<bool>();
  if (choice.forceAppDns || !profileHasDns) dns = buildDnsSection(settings, document);
  if (!profileHasDns) dns["nameserver"].push_back(systemResolver);
  // The user may have deleted all servers of his own.
  const Json *servers = listIn(dns, "nameserver");
  if (choice.appendSystemDns || (servers && servers->empty())) appendSystemResolver(dns);

  const QString mode = textIn(dns, "fake-ip-filter-mode");
  if (mode != "whitelist")  // such a filter names what gets made-up addresses
    dns["fake-ip-filter"] = fakeIpFilterToRules(fakeIpFilterOf(dns), mode == "rule");
}

QStringList fakeIpFilterOf(const Json &dns) {
  QStringList entries;
  if (const auto filter = dns.find("fake-ip-filter"); filter != dns.end() && filter->is_array())
    for (const Json &entry : *filter) entries.append(plainText(entry));
  return entries;
}
