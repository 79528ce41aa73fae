#include "chain_proxy.h"

#include "document_parts.h"
#include "latency_test_urls.h"
#include "proxy_groups.h"
#include "records/app_settings.h"
#include "rule_lines.h"
#include "typed_text.h"

namespace {

Json chainProxyEntry(const ChainProxyConfig &proxy, const QString &name, const QString &dialer) {
  Json entry{{"name", name}, {"type", proxy.protocol}, {"server", asciiDomain(proxy.server)}, {"port", proxy.port}};
  if (!proxy.username.isEmpty()) entry["username"] = proxy.username;
  if (!proxy.password.isEmpty()) entry["password"] = proxy.password;
  if (proxy.protocol == ChainProxyProtocol::socks5) entry["udp"] = true;
  entry["dialer-proxy"] = dialer;
  return entry;
}

// Targets that lead to no proxy.
bool isBuiltinRuleTarget(const QString &target) {
  const QString name = target.toUpper();
  return name == "DIRECT" || name == "PASS" || name == "PASS-RULE" || name == "DNS" || name.startsWith("REJECT");
}

QStringList providerUrlHosts(Json &document) {
  QStringList hosts;
  for (const char *section : {"proxy-providers", "rule-providers"})
    if (const Json *providers = mapIn(document, section))
      for (const Json &provider : *providers) hosts.append(webHost(textIn(provider, "url")));
  return hosts;
}

// Where the core's group GLOBAL leads by itself.
QString firstTarget(Json &document) {
  for (const char *section : {"proxy-groups", "proxies"})
    if (const Json *entries = listIn(document, section))
      for (const Json &entry : *entries)
        if (const QString name = textIn(entry, "name"); !name.isEmpty()) return name;
  return {};
}

// The rules' targets and the entries of the proxy that replace them.
class Chain {
 public:
  const QString &entryFor(const QString &target) {
    if (!m_entries.contains(target))
      m_entries.insert(
          target, m_entries.isEmpty() ? chainProxyName : chainProxyName + ' ' + QString::number(m_entries.size() + 1));
    return *m_entries.find(target);
  }
  const OrderedMap<QString, QString> &entries() const { return m_entries; }

 private:
  OrderedMap<QString, QString> m_entries;
};

}  // namespace

void applyChainProxy(Json &document, QStringList &rules, const ChainProxyConfig &proxy, const ChainRoute &route) {
  if (route.mode == Mode::direct) return;
  const QString unmatched = matchTarget(rules);
  if (route.mode == Mode::global) {
    // In a profile that is new to this mode nothing is chosen there yet. The proxy is then reached as all traffic that
    // no rule takes, but always through a node.
    QString selection = route.globalSelection.isEmpty() ? unmatched : route.globalSelection;
    if (route.globalSelection.isEmpty() && (unmatched.isEmpty() || builtInTargets().contains(unmatched)))
      selection = firstTarget(document);
    if (!selection.isEmpty() && !isChainProxyGroupName(selection))
      madeListIn(document, "proxies").push_back(chainProxyEntry(proxy, chainProxyName, selection));
    return;
  }

  Chain chain;
  if (!unmatched.isEmpty() && !isBuiltinRuleTarget(unmatched)) chain.entryFor(unmatched);
  for (QString &rule : rules) {
    const QString target = ruleTarget(rule).trimmed().toString();
    if (!target.isEmpty() && !isBuiltinRuleTarget(target)) rule = withRuleTarget(rule, chain.entryFor(target));
  }
  Json &proxies = madeListIn(document, "proxies");
  for (const auto &[target, name] : chain.entries()) proxies.push_back(chainProxyEntry(proxy, name, target));

  QStringList hostRules;
  for (const QString &host : route.subscriptionHosts + providerUrlHosts(document))
    if (!host.isEmpty()) hostRules.append("DOMAIN," + host + ',' + (unmatched.isEmpty() ? "DIRECT" : unmatched));
  hostRules.removeDuplicates();
  rules = hostRules + rules;
}
