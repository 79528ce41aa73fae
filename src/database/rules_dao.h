#pragma once

#include "query.h"
#include "records/rules.h"

// The profile's rules belong to another account than the one that wants to use them.
class RuleAccountMismatch : public std::runtime_error {
 public:
  RuleAccountMismatch() : std::runtime_error("profile_rule_account_mismatch") {}
};

// The user's rules. Which of them apply to a profile, and where in its list, is told by links. The added and disabled
// ones belong to the profile until it is bound to an account; then they are the account's, shared by all its profiles.
class RulesDao {
 public:
  explicit RulesDao(AppDatabase &database) : m_database(database) {}

  Query<QList<Rule>> rulesOfScene(qint64 profileId, RuleScene scene) const;
  Query<QList<Rule>> addedRules(qint64 profileId) const { return rulesOfScene(profileId, RuleScene::added); }
  Query<QList<Rule>> disabledRules(qint64 profileId) const { return rulesOfScene(profileId, RuleScene::disabled); }
  Query<QList<Rule>> customRules(qint64 profileId) const { return rulesOfScene(profileId, RuleScene::custom); }

  // What applies to a profile that isn't overridden otherwise: the added rules, then those of all profiles, without the
  // disabled ones.
  Query<QList<Rule>> effectiveRules(qint64 profileId) const;

  // The account that the profile's rules are bound to.
  Query<std::optional<QString>> readProfileRuleAccountKey(qint64 profileId) const;

  // The account's first profile brings its rules along; a later one gives its own up for the account's. Throws
  // RuleAccountMismatch if the profile is bound to another account.
  QCoro::Task<> bindRulesToAccount(qint64 profileId, QString accountKey) const;

  // Adds a rule or changes it, with its place in the list.
  QCoro::Task<> putRule(Rule rule, qint64 profileId) const;
  QCoro::Task<> deleteRules(QList<qint64> ids) const;  // everywhere
  QCoro::Task<> disableRule(qint64 profileId, qint64 ruleId) const;
  QCoro::Task<bool> enableRule(qint64 profileId, qint64 ruleId) const;  // false if it wasn't disabled
  // Gives the number of rules that moved: none if the profile hasn't added this one.
  QCoro::Task<int> updateAddedRuleOrder(qint64 profileId, QString order, qint64 ruleId) const;

 private:
  AppDatabase &m_database;
};
