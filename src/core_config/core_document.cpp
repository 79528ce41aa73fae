#include "core_document.h"

#include <QCryptographicHash>

#include "bypass_routing.h"
#include "chain_proxy.h"
#include "dns_section.h"
#include "document_parts.h"
#include "latency_test_urls.h"
#include "proxy_groups.h"
#include "rule_lines.h"
#include "yaml_writer.h"

namespace {

QSet<QString> knownTargets(Json &document, const QList<ProxyGroup> &customGroups) {
  QSet<QString> names(builtInTargets().begin(), builtInTargets().end());
  const auto addNames = [&](const Json *entries) {
    if (!entries) return;
    for (const Json &entry : *entries) names.insert(textIn(entry, "name"));
  };
  addNames(listIn(document, "proxies"));
  if (customGroups.isEmpty()) addNames(listIn(document, "proxy-groups"));
  for (const ProxyGroup &group : customGroups) names.insert(group.name);
  names.remove(QString());  // of entries without a name
  return names;
}

void writeSettings(Json &document, const PatchClashConfig &patch) {
  document.update({{"external-controller", patch.externalController},
                   {"external-ui", ""},
                   {"interface-name", ""},
                   {"external-ui-url", ""},
                   {"tcp-concurrent", patch.tcpConcurrent},
                   {"unified-delay", patch.unifiedDelay},
                   {"ipv6", patch.ipv6},
                   {"log-level", patch.logLevel},
                   {"port", patch.port},
                   {"socks-port", patch.socksPort},
                   {"keep-alive-interval", patch.keepAliveInterval},
                   {"mixed-port", patch.mixedPort},
                   {"redir-port", patch.redirPort},
                   {"tproxy-port", patch.tproxyPort},
                   {"find-process-mode", patch.findProcessMode},
                   {"allow-lan", patch.allowLan},
                   {"mode", patch.mode}});
  madeMapIn(document, "tun")
      .update({{"enable", patch.tun.enable},
               {"device", patch.tun.device},
               {"dns-hijack", patch.tun.dnsHijack},
               {"stack", patch.tun.stack},
               {"route-address", patch.tun.routeAddress},
               {"auto-route", patch.tun.autoRoute}});
  document["geodata-loader"] = patch.geodataLoader;
}

// The core reads ports of the sniffer only as texts.
void writeSnifferPortsAsTexts(Json &document) {
  Json *sniffer = mapIn(document, "sniffer");
  Json *protocols = sniffer ? mapIn(*sniffer, "sniff") : nullptr;
  if (!protocols) return;
  for (Json &protocol : *protocols)
    if (const auto ports = protocol.find("ports"); ports != protocol.end() && ports->is_array())
      for (Json &port : *ports) port = plainText(port);
}

// Whatever path the profile gives, the core writes only below the program's own directory.
void placeProviderFiles(Json *providers, const QString &directory) {
  if (!providers) return;
  for (Json &provider : *providers) {
    const Json *url = textIn(provider, "type") == "http" ? valueIn(provider, "url") : nullptr;
    if (!url) continue;
    if (!url->is_string()) throw FormatError("\"url\" in the profile is no text");
    provider["path"] = directory + '/' + configDigest(jsonToText(*url).toUtf8());
  }
}

void writeHosts(Json &document, const OrderedMap<QString, QString> &hosts) {
  Json &section = madeMapIn(document, "hosts");
  for (const auto &[host, addresses] : hosts) section[host.toStdString()] = addressesFromText(addresses);
}

// A rule of the user's stays away as long as the subscription lacks the rule set that it names.
QStringList linesOf(const QList<Rule> &rules, Json &document) {
  QStringList lines;
  for (const Rule &rule : rules)
    if (rule.ruleAction != RuleAction::RULE_SET || hasRuleSet(document, rule.ruleProvider.value_or(QString())))
      lines.append(ruleToLine(rule));
  return lines;
}

// The subscription may have dropped a node or provider since the user put it into his group, and the core refuses
// documents that name what isn't there. A group that has lost all refuses connections, rather than let them pass by the
// proxy.
void dropMissingMembers(ProxyGroup &group, const QSet<QString> &targets, const Json *providers) {
  qsizetype dropped = 0;
  if (group.proxies) dropped += group.proxies->removeIf([&](const QString &name) { return !targets.contains(name); });
  if (group.use)
    dropped += group.use->removeIf(
        [&](const QString &name) { return !providers || !providers->contains(name.toStdString()); });
  const bool takesOthers = (group.use && !group.use->isEmpty()) || group.includeAll.value_or(false) ||
                           group.includeAllProxies.value_or(false) || group.includeAllProviders.value_or(false);
  if (dropped > 0 && !takesOthers && group.proxies.value_or(QStringList()).isEmpty()) group.proxies = {"REJECT"};
}

void writeCustomGroups(Json &document, const CoreConfigInputs &inputs, const QSet<QString> &targets) {
  if (inputs.customProxyGroups.isEmpty()) return;
  const Json *providers = mapIn(document, "proxy-providers");
  Json groups = Json::array();
  for (ProxyGroup group : inputs.customProxyGroups) {
    dropMissingMembers(group, targets, providers);
    groups.push_back(normalizeProxyGroupUrl(group, inputs.defaultTestUrl));
  }
  document["proxy-groups"] = std::move(groups);
}

}  // namespace

CoreConfigOutput generateCoreConfig(CoreConfigInputs inputs) {
  Json &document = inputs.profileConfig;
  const PatchClashConfig &patch = inputs.patch;
  expectProfile(document);
  const QSet<QString> targets = knownTargets(document, inputs.customProxyGroups);

  writeSettings(document, patch);
  writeSnifferPortsAsTexts(document);
  madeMapIn(document, "profile")["store-selected"] = false;
  const QString providerFiles = inputs.profilesDirectory + "/providers/" + QString::number(inputs.profileId);
  placeProviderFiles(mapIn(document, "proxy-providers"), providerFiles + "/proxies");
  placeProviderFiles(mapIn(document, "rule-providers"), providerFiles + "/rules");
  document["geox-url"] = patch.geoXUrl;
  document["global-ua"] = patch.globalUa.value_or(inputs.defaultUserAgent);
  writeHosts(document, patch.hosts);
  writeDnsSection(document, patch.dns, {inputs.forceAppDns, inputs.network.appendSystemDns});

  const QStringList profileRules = textsIn(document, "rules");
  const bool custom = !inputs.customRules.isEmpty();
  const auto repaired = replaceMissingRuleTargets(
      custom ? linesOf(inputs.customRules, document) : linesOf(inputs.addedRules, document) + profileRules, targets,
      profileRules);
  QStringList rules = defaultLocalDirectRules(repaired.lines);
  writeCustomGroups(document, inputs, targets);
  document["rules"] = nullptr;  // takes its place among the keys; the rules follow when they are complete

  // The subscription may have dropped the node that was chosen. Those of providers aren't known here.
  const Json *providers = mapIn(document, "proxy-providers");  // after a script always there, but often empty
  const bool mayBeThere = targets.contains(inputs.globalSelection) || (providers && !providers->empty());
  const QString globalSelection = mayBeThere ? inputs.globalSelection : QString();
  if (inputs.chainProxy)
    applyChainProxy(document, rules, *inputs.chainProxy, {patch.mode, inputs.subscriptionHosts, globalSelection});
  applyBypassDomainRouting(document, rules, patch.mode, inputs.network);
  normalizeHealthCheckUrls(document, inputs.defaultTestUrl);
  document["rules"] = rules;

  CoreConfigOutput output;
  output.documentText = writeYamlDocument(document);
  output.digest = configDigest(output.documentText);
  output.matchRuleExit = resolveMatchRuleExit(rules, document);
  const bool isChained = inputs.chainProxy && patch.mode == Mode::global;
  output.globalExit = resolveMatchRuleExit({"MATCH," + (isChained ? chainProxyName : "GLOBAL")}, document);
  output.replacedTargetCount = repaired.replacedCount;
  return output;
}

QString configDigest(const QByteArray &text) {
  return QString::fromLatin1(QCryptographicHash::hash(text, QCryptographicHash::Md5).toHex());
}
