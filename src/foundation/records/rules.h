#pragma once

#include "enums.h"
#include "record.h"

// One of the user's routing rules.
struct Rule {
  qint64 id = 0;
  RuleAction ruleAction = RuleAction::DOMAIN_EXACT;
  std::optional<QString> content;  // the domain, address range, port … that it matches
  std::optional<QString> ruleTarget;
  std::optional<QString> ruleProvider;  // for RULE_SET
  std::optional<QString> subRule;       // for SUB_RULE
  bool noResolve = false;
  bool src = false;
  std::optional<QString> order;  // order key of the link through which it was read
  static constexpr auto fields = std::tuple{Field{"id", &Rule::id}.id().required(),
                                            Field{"ruleAction", &Rule::ruleAction}.required(),
                                            Field{"content", &Rule::content},
                                            Field{"ruleTarget", &Rule::ruleTarget},
                                            Field{"ruleProvider", &Rule::ruleProvider},
                                            Field{"subRule", &Rule::subRule},
                                            Field{"noResolve", &Rule::noResolve},
                                            Field{"src", &Rule::src},
                                            Field{"order", &Rule::order}};
  bool operator==(const Rule &) const = default;
};

// The keyword of a rule line in the core's document: "DOMAIN-SUFFIX".
inline QString ruleKeyword(RuleAction action) { return nameOf(action).replace(u'_', u'-'); }

// Places a rule in a profile, in all profiles of an account or, with neither, in all profiles.
struct ProfileRuleLink {
  std::optional<qint64> profileId;
  std::optional<QString> accountKey;
  qint64 ruleId = 0;
  std::optional<RuleScene> scene;
  std::optional<QString> order;  // order key
  static constexpr auto fields = std::tuple{
      Field{"profileId", &ProfileRuleLink::profileId}.id(), Field{"accountKey", &ProfileRuleLink::accountKey},
      Field{"ruleId", &ProfileRuleLink::ruleId}.id().required(), Field{"scene", &ProfileRuleLink::scene},
      Field{"order", &ProfileRuleLink::order}};
  bool operator==(const ProfileRuleLink &) const = default;
};

// A proxy group that the user defined for a profile. In its JSON form it stands in the core's document.
struct ProxyGroup {
  std::optional<qint64> profileId;
  qint64 id = 0;
  QString name;
  GroupType type = GroupType::Selector;
  std::optional<QStringList> proxies;
  std::optional<QStringList> use;  // names of proxy providers
  std::optional<int> interval;
  std::optional<bool> lazy;
  std::optional<bool> disableUDP;
  std::optional<QString> url;
  std::optional<int> timeout;
  std::optional<int> maxFailedTimes;
  std::optional<QString> filter;
  std::optional<QString> excludeFilter;
  std::optional<QString> excludeType;
  std::optional<QString> expectedStatus;
  std::optional<bool> includeAll;
  std::optional<bool> includeAllProxies;
  std::optional<bool> includeAllProviders;
  std::optional<bool> hidden;
  std::optional<QString> icon;
  std::optional<QString> order;  // order key
  static constexpr auto fields =
      std::tuple{Field{"profileId", &ProxyGroup::profileId}.id(),
                 Field{"id", &ProxyGroup::id}.id().required(),
                 Field{"name", &ProxyGroup::name}.required(),
                 Field{"type", &ProxyGroup::type}.required(),
                 Field{"proxies", &ProxyGroup::proxies},
                 Field{"use", &ProxyGroup::use},
                 Field{"interval", &ProxyGroup::interval},
                 Field{"lazy", &ProxyGroup::lazy},
                 Field{"disableUDP", &ProxyGroup::disableUDP}.key("disable-udp"),
                 Field{"url", &ProxyGroup::url},
                 Field{"timeout", &ProxyGroup::timeout},
                 Field{"maxFailedTimes", &ProxyGroup::maxFailedTimes}.key("max-failed-times"),
                 Field{"filter", &ProxyGroup::filter},
                 Field{"excludeFilter", &ProxyGroup::excludeFilter}.key("exclude-filter"),
                 Field{"excludeType", &ProxyGroup::excludeType}.key("exclude-type"),
                 Field{"expectedStatus", &ProxyGroup::expectedStatus}.key("expected-status"),
                 Field{"includeAll", &ProxyGroup::includeAll}.key("include-all"),
                 Field{"includeAllProxies", &ProxyGroup::includeAllProxies}.key("include-all-proxies"),
                 Field{"includeAllProviders", &ProxyGroup::includeAllProviders}.key("include-all-providers"),
                 Field{"hidden", &ProxyGroup::hidden},
                 Field{"icon", &ProxyGroup::icon},
                 Field{"order", &ProxyGroup::order}};
  bool operator==(const ProxyGroup &) const = default;
};

extern template PlainFields fieldsOf<Rule>();
extern template PlainFields fieldsOf<ProfileRuleLink>();
extern template PlainFields fieldsOf<ProxyGroup>();
