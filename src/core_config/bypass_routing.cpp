#include "bypass_routing.h"

#include <QRegularExpression>

#include "dns_section.h"
#include "document_parts.h"
#include "ip_address.h"
#include "records/network_settings.h"
#include "typed_text.h"

namespace {

QString cleaned(const QString &entry) { return asciiDomain(entry.trimmed().toLower()); }

bool matches(const QString &text, const QRegularExpression &pattern) { return pattern.match(text).hasMatch(); }

QString addInlineRuleProvider(Json &providers, const QString &name, const char *behavior, const QStringList &payload) {
  QString freeName = name;
  for (int number = 2; providers.contains(freeName.toStdString()); ++number)
    freeName = name + '-' + QString::number(number);
  providers[freeName.toStdString()] = {{"type", "inline"}, {"behavior", behavior}, {"payload", payload}};
  return freeName;
}

// Lets the user's server answer for the domains of the rule provider.
void answerBypassDomains(Json &dns, const QString &provider, const QString &server) {
  dns["enable"] = true;
  if (madeListIn(dns, "nameserver").empty()) dns["nameserver"].push_back(systemResolver);

  Json::object_t policy;
  const std::string bypassed = "rule-set:" + provider.toStdString();
  policy.emplace_back(bypassed, QStringList(server));
  for (auto &[name, servers] : madeMapIn(dns, "nameserver-policy").get_ref<Json::object_t &>())
    if (name == bypassed)
      policy.front().second = std::move(servers);
    else
      policy.emplace_back(name, std::move(servers));
  dns["nameserver-policy"] = std::move(policy);

  if (const Json *direct = listIn(dns, "direct-nameserver"); direct && !direct->empty())
    dns["direct-nameserver-follow-policy"] = true;
}

// A whitelist names what gets made-up addresses; as rules it can make an exception of the bypassed domains.
QStringList whitelistToRules(const QStringList &whitelist, Json &providers) {
  QStringList rules, names;
  for (const QString &entry : whitelist) {
    const QString kind = entry.section(':', 0, 0).toUpper();
    if (!entry.contains(':') || (kind != "GEOSITE" && kind != "RULE-SET")) {
      names.append(entry);
      continue;
    }
    for (const QString &name : entry.section(':', 1).split(',')) rules.append(kind + ',' + name + ",fake-ip");
  }
  if (!names.isEmpty())
    rules.append("RULE-SET," + addInlineRuleProvider(providers, "tarsil-fake-ip-whitelist", "domain", names) +
                 ",fake-ip");
  return rules;
}

// Keeps the domains of the rule provider from getting made-up addresses.
void keepBypassDomainsReal(Json &dns, const QString &provider, Json &providers) {
  const QString mode = textIn(dns, "fake-ip-filter-mode");
  const QString rule = "RULE-SET," + provider + ",real-ip";
  QStringList filter = fakeIpFilterOf(dns);
  if (mode == "rule") {
    filter.prepend(rule);
  } else if (mode == "whitelist") {
    filter = QStringList(rule) + whitelistToRules(filter, providers) + QStringList("MATCH,real-ip");
    dns["fake-ip-filter-mode"] = "rule";
  } else {
    filter.append("rule-set:" + provider);
  }
  dns["fake-ip-filter"] = filter;
}

}  // namespace

bool isValidBypassDomain(const QString &entry) {
  static const QString label = "[a-z0-9_*](?:[a-z0-9_*-]{0,61}[a-z0-9_*])?";
  static const QRegularExpression domain(
      QRegularExpression::anchoredPattern("(?:[+*]?\\.)?" + label + "(?:\\." + label + ")*"));
  const QString text = cleaned(entry);
  if (text == "<local>" || isIpAddress(text)) return true;
  return text.size() <= 253 && text != "*" && matches(text, domain);
}

bool isValidBypassDnsServer(const QString &server) {
  static const QRegularExpression withPort(QRegularExpression::anchoredPattern("(?:\\[(.+)\\]|(.+)):([0-9]{1,5})"));
  const QString text = server.trimmed();
  if (text.isEmpty() || text == systemResolver || isIpAddress(text)) return true;
  const auto match = withPort.match(text);
  const int port = match.captured(3).toInt();
  return isPort(port) && (isIpv6Address(match.captured(1)) || ipv4FromText(match.captured(2)));
}

QStringList bypassDomainsToRules(const QStringList &entries) {
  static const QRegularExpression addressPattern(QRegularExpression::anchoredPattern("[0-9.*]+"));
  QStringList rules;
  for (const QString &given : entries) {
    const QString entry = cleaned(given);
    if (!isValidBypassDomain(entry) || entry == "<local>" || isIpAddress(entry) || matches(entry, addressPattern))
      continue;
    if (entry.startsWith("+."))
      rules.append("DOMAIN-SUFFIX," + entry.mid(2));
    else if (entry.startsWith('.'))
      rules.append("DOMAIN-WILDCARD,*" + entry);
    else
      rules.append((entry.contains('*') ? "DOMAIN-WILDCARD," : "DOMAIN,") + entry);
  }
  rules.removeDuplicates();
  return rules;
}

void applyBypassDomainRouting(Json &document, QStringList &rules, Mode mode, const NetworkProps &network) {
  if (!network.bypassDomainRouting || mode != Mode::rule) return;
  const QStringList payload = bypassDomainsToRules(network.bypassDomain);
  if (payload.isEmpty()) return;
  if (!isValidBypassDnsServer(network.bypassDomainDns)) throw FormatError("Invalid bypass DNS server");

  QString server = network.bypassDomainDns.trimmed();
  if (isIpv6Address(server)) server = '[' + server + ']';
  if (server.isEmpty()) server = systemResolver;
  if (server != systemResolver) server += "#DIRECT";

  Json &providers = madeMapIn(document, "rule-providers");
  Json &dns = document.at("dns");
  const QString provider = addInlineRuleProvider(providers, "tarsil-bypass-domains", "classical", payload);
  answerBypassDomains(dns, provider, server);
  keepBypassDomainsReal(dns, provider, providers);
  rules.prepend("RULE-SET," + provider + ",DIRECT");
}
