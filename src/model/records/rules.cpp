#include "rules.h"

PlainFields Rule::fields() {
  static const auto list =
      plainFields(Field{"id", &Rule::id}.id().required(), Field{"ruleAction", &Rule::ruleAction}.required(),
                  Field{"content", &Rule::content}, Field{"ruleTarget", &Rule::ruleTarget},
                  Field{"ruleProvider", &Rule::ruleProvider}, Field{"subRule", &Rule::subRule},
                  Field{"noResolve", &Rule::noResolve}, Field{"src", &Rule::src}, Field{"order", &Rule::order});
  return list;
}

PlainFields ProfileRuleLink::fields() {
  static const auto list = plainFields(
      Field{"profileId", &ProfileRuleLink::profileId}.id(), Field{"accountKey", &ProfileRuleLink::accountKey},
      Field{"ruleId", &ProfileRuleLink::ruleId}.id().required(), Field{"scene", &ProfileRuleLink::scene},
      Field{"order", &ProfileRuleLink::order});
  return list;
}

PlainFields ProxyGroup::fields() {
  static const auto list = plainFields(
      Field{"profileId", &ProxyGroup::profileId}.id(), Field{"id", &ProxyGroup::id}.id().required(),
      Field{"name", &ProxyGroup::name}.required(), Field{"type", &ProxyGroup::type}.required(),
      Field{"proxies", &ProxyGroup::proxies}, Field{"use", &ProxyGroup::use}, Field{"interval", &ProxyGroup::interval},
      Field{"lazy", &ProxyGroup::lazy}, Field{"disableUDP", &ProxyGroup::disableUDP}.key("disable-udp"),
      Field{"url", &ProxyGroup::url}, Field{"timeout", &ProxyGroup::timeout},
      Field{"maxFailedTimes", &ProxyGroup::maxFailedTimes}.key("max-failed-times"),
      Field{"filter", &ProxyGroup::filter}, Field{"excludeFilter", &ProxyGroup::excludeFilter}.key("exclude-filter"),
      Field{"excludeType", &ProxyGroup::excludeType}.key("exclude-type"),
      Field{"expectedStatus", &ProxyGroup::expectedStatus}.key("expected-status"),
      Field{"includeAll", &ProxyGroup::includeAll}.key("include-all"),
      Field{"includeAllProxies", &ProxyGroup::includeAllProxies}.key("include-all-proxies"),
      Field{"includeAllProviders", &ProxyGroup::includeAllProviders}.key("include-all-providers"),
      Field{"hidden", &ProxyGroup::hidden}, Field{"icon", &ProxyGroup::icon}, Field{"order", &ProxyGroup::order});
  return list;
}

bool Rule::operator==(const Rule &) const = default;
bool ProfileRuleLink::operator==(const ProfileRuleLink &) const = default;
bool ProxyGroup::operator==(const ProxyGroup &) const = default;

QString ruleKeyword(RuleAction action) { return nameOf(action).replace(u'_', u'-'); }
