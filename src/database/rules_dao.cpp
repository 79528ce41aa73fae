/*
 * Rules reach a profile through links, and a link belongs to a profile, to an account or, with
 * neither set, to all profiles. Once a profile is bound to an account, the account's links take
 * the place of its own for added and disabled rules. Reads make that choice in SQL with
 * scopedLinks, and writes make it in buildRuleLink; the two have to agree, or a rule would be
 * written where it isn't read.
 */
#include "rules_dao.h"

#include "columns.h"

// In all statements :1 is the profile's id.

static const QString ownLinks = "(profile_id = :1 AND account_key IS NULL)";

// The links of the account that the profile is bound to, or else the profile's own.
static const QString scopedLinks =
    "(profile_id IS NULL AND account_key IN (SELECT account_key FROM profile_rule_accounts WHERE profile_id = :1) OR " +
    ownLinks + " AND NOT EXISTS (SELECT * FROM profile_rule_accounts WHERE profile_id = :1))";

// The inner SELECT leaves out the link's own id, so that id means the rule's, both here and in the
// selected columns. A rule comes once for each link that matches.
static const QString rulesWithLinks =
    "FROM rules JOIN (SELECT rule_id, profile_id, account_key, scene, \"order\" FROM profile_rule_mapping) "
    "ON rule_id = id ";

// The accounts belong here because scopedLinks looks at the binding: binding a profile changes its
// rules even if no rule changes.
static constexpr Tables ruleTables = Table::rules | Table::ruleLinks | Table::ruleAccounts;

Query<QList<Rule>> RulesDao::rulesOfScene(qint64 profileId, RuleScene scene) const {
  return {m_database, ruleTables, [=](const QSqlDatabase &database) {
            // Custom rules stay with the profile even when it is bound; bindRules doesn't move
            // them either.
            const QString links = scene == RuleScene::custom ? ownLinks : scopedLinks;
            return selectAll<Rule>(database, linkedRuleColumns,
                                   rulesWithLinks + "WHERE " + links + " AND scene = :2 ORDER BY \"order\"", profileId,
                                   scene);
          }};
}

Query<QList<Rule>> RulesDao::effectiveRules(qint64 profileId) const {
  return {
      m_database, ruleTables, [=](const QSqlDatabase &database) {
        // As a sort key this is 0 for the profile's or account's links and 1 for those of all
        // profiles. An added rule with order a5 therefore comes before a common one with a0.
        const QString ofAllProfiles = "(profile_id IS NULL AND account_key IS NULL)";
        // A disabled link takes out the rule whichever way it came in, so a profile can also
        // switch off a rule of all profiles.
        const QString disabled = "SELECT rule_id FROM profile_rule_mapping WHERE scene = 'disabled' AND " + scopedLinks;
        return selectAll<Rule>(database, linkedRuleColumns,
                               rulesWithLinks + "WHERE (" + ofAllProfiles + " OR scene = 'added' AND " + scopedLinks +
                                   ") AND rule_id NOT IN (" + disabled + ") ORDER BY " + ofAllProfiles + ", \"order\"",
                               profileId);
      }};
}

static std::optional<QString> accountKeyOf(const QSqlDatabase &database, qint64 profileId) {
  QSqlQuery query = execute(database, "SELECT account_key FROM profile_rule_accounts WHERE profile_id = :1", profileId);
  return next(query) ? std::optional(textFromSql(query.value(0))) : std::nullopt;
}

Query<std::optional<QString>> RulesDao::readProfileRuleAccountKey(qint64 profileId) const {
  return {m_database, Table::ruleAccounts,
          [=](const QSqlDatabase &database) { return accountKeyOf(database, profileId); }};
}

static void putLinks(const QSqlDatabase &database, const QList<ProfileRuleLink> &links) {
  upsertAll(database, "profile_rule_mapping", storedRuleLinkColumns, links);
}

// A deleted profile leaves its account behind, which doesn't count.
static bool hasRulesOrProfiles(const QSqlDatabase &database, const QString &accountKey) {
  // One row from either half is enough: a link of the account, or a binding whose profile still
  // exists.
  QSqlQuery query = execute(database,
                            "SELECT account_key FROM profile_rule_mapping WHERE account_key = :1 UNION "
                            "SELECT account_key FROM profile_rule_accounts JOIN profiles ON id = profile_id "
                            "WHERE account_key = :1",
                            accountKey);
  return next(query);
}

static void bindRules(const QSqlDatabase &database, qint64 profileId, const QString &accountKey) {
  const auto bound = accountKeyOf(database, profileId);
  if (bound == accountKey) return;
  // Thrown before anything is written. A profile doesn't change from one account to another here.
  if (bound) throw RuleAccountMismatch();

  const QString given = "FROM profile_rule_mapping WHERE scene IN ('added', 'disabled') AND " + ownLinks;
  // The first profile of an account brings its rules along. If the account already has something,
  // its rules win and the profile's are dropped. This must be asked before the binding is
  // inserted, or the profile would count itself.
  if (!hasRulesOrProfiles(database, accountKey)) {
    auto links = selectAll<ProfileRuleLink>(database, ruleLinkColumns, given, profileId);
    for (ProfileRuleLink &link : links) {
      // The owner is part of the row's id, so the changed links are stored as new rows beside the
      // old ones.
      link.profileId.reset();
      link.accountKey = accountKey;
    }
    putLinks(database, links);
  }
  // Hits just the old rows, since the ones stored above have an account key.
  execute(database, "DELETE " + given, profileId);
  execute(database, "INSERT INTO profile_rule_accounts (profile_id, account_key) VALUES (:1, :2)", profileId,
          accountKey);
  // Rules whose last link went with the profile's are removed.
  execute(database, "DELETE FROM rules WHERE id NOT IN (SELECT rule_id FROM profile_rule_mapping)");
}

QCoro::Task<> RulesDao::bindRulesToAccount(qint64 profileId, QString accountKey) const {
  if (accountKey.isEmpty()) throw std::invalid_argument("accountKey");
  const auto bind = [=](const QSqlDatabase &database) { bindRules(database, profileId, accountKey); };
  co_await m_database.write(ruleTables, bind);
}

// Whether the profile is bound is read in the same transaction as what depends on it is written.
static ProfileRuleLink buildRuleLink(const QSqlDatabase &database, qint64 profileId, qint64 ruleId, RuleScene scene) {
  ProfileRuleLink link{.accountKey = accountKeyOf(database, profileId), .ruleId = ruleId, .scene = scene};
  // A link has the account or the profile as its owner, not both, as the conditions at the top
  // expect.
  if (!link.accountKey) link.profileId = profileId;
  return link;
}

QCoro::Task<> RulesDao::putRule(Rule rule, qint64 profileId) const {
  return m_database.write(Table::rules | Table::ruleLinks, [=](const QSqlDatabase &database) {
    ProfileRuleLink link = buildRuleLink(database, profileId, rule.id, RuleScene::added);
    link.order = rule.order;
    upsertAll<Rule>(database, "rules", ruleColumns, {rule});
    putLinks(database, {link});
  });
}

QCoro::Task<> RulesDao::deleteRules(QList<qint64> ids) const {
  return m_database.write(Table::rules | Table::ruleLinks, [=](const QSqlDatabase &database) {
    // Takes the links of all owners, so the rules vanish for other profiles and accounts too.
    execute(database, "DELETE FROM profile_rule_mapping WHERE rule_id IN (SELECT value FROM json_each(:1))", ids);
    execute(database, "DELETE FROM rules WHERE id IN (SELECT value FROM json_each(:1))", ids);
  });
}

QCoro::Task<> RulesDao::disableRule(qint64 profileId, qint64 ruleId) const {
  return m_database.write(Table::ruleLinks, [=](const QSqlDatabase &database) {
    // The added link stays beside the disabled one and keeps its order, so the rule returns to its
    // old place when enabled. Disabling twice writes the same row again.
    putLinks(database, {buildRuleLink(database, profileId, ruleId, RuleScene::disabled)});
  });
}

QCoro::Task<bool> RulesDao::enableRule(qint64 profileId, qint64 ruleId) const {
  return m_database.write(Table::ruleLinks, [=](const QSqlDatabase &database) {
    const ProfileRuleLink link = buildRuleLink(database, profileId, ruleId, RuleScene::disabled);
    // Builds the same id as disableRule did. If the profile was bound in between and its links
    // were handed over, both the stored row and this id have the account as owner. False means
    // that the rule wasn't disabled.
    return execute(database, "DELETE FROM profile_rule_mapping WHERE id = :1", ruleLinkId(link)).numRowsAffected() > 0;
  });
}

QCoro::Task<int> RulesDao::updateAddedRuleOrder(qint64 profileId, QString order, qint64 ruleId) const {
  return m_database.write(Table::ruleLinks, [=](const QSqlDatabase &database) {
    // For a bound profile this moves the rule for all profiles of the account. The result is 0 if
    // the rule has no added link in scope, as with a rule of all profiles.
    return execute(database,
                   "UPDATE profile_rule_mapping SET \"order\" = :2 WHERE rule_id = :3 AND scene = 'added' AND " +
                       scopedLinks,
                   profileId, order, ruleId)
        .numRowsAffected();
  });
}
