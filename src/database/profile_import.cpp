/*
 * Replaces the stored scripts, proxy groups and profiles' own rules with the given data, in a
 * single transaction, so a failure halfway leaves the old state. Scripts, rules and links are
 * upserted first, and then the rows whose ids aren't in the new list are deleted. Profiles are
 * only upserted.
 */
#include "profile_import.h"

#include "columns.h"
#include "order_key.h"

// Has to name each table that the save changes, or those who watch it wouldn't be told.
static constexpr Tables changedTables =
    Table::profiles | Table::scripts | Table::rules | Table::ruleLinks | Table::proxyGroups;

template <class Records>
static QList<qint64> idsOf(const Records &records) {
  QList<qint64> ids;
  for (const auto &record : records) ids.append(record.id);
  return ids;
}

template <class Record>
static void giveOrder(QList<Record> &records) {
  const QStringList keys = generateOrderKeys(records.size());
  for (qsizetype i = 0; i < records.size(); ++i) records[i].order = keys[i];
}

static void replaceScripts(const QSqlDatabase &database, const QList<Script> &scripts) {
  upsertAll(database, "scripts", scriptColumns, scripts);
  // For an empty list NOT IN holds for every row, so all scripts go.
  execute(database, "DELETE FROM scripts WHERE id NOT IN (SELECT value FROM json_each(:1))", idsOf(scripts));
}

static void replaceProxyGroups(const QSqlDatabase &database, QList<ProxyGroup> groups) {
  giveOrder(groups);
  execute(database, "DELETE FROM proxy_groups");
  upsertAll(database, "proxy_groups", proxyGroupColumns, groups);
}

// Rules that an account has links to are the account's, and stay as they are.
static QSet<qint64> linkedAccountRuleIds(const QSqlDatabase &database) {
  QSet<qint64> ids;
  QSqlQuery query = execute(database, "SELECT rule_id FROM profile_rule_mapping WHERE account_key IS NOT NULL");
  while (next(query)) ids.insert(numberFromSql(query.value(0)));
  return ids;
}

// Only rules that have a link are kept.
static void replaceProfileRules(const QSqlDatabase &database, QList<Rule> rules, QList<ProfileRuleLink> links) {
  const QSet<qint64> ofAccounts = linkedAccountRuleIds(database);
  // This also protects the accounts' rules from being overwritten: without an incoming link such a
  // rule isn't in the linked set below and drops out of the rules to write.
  links.removeIf([&](const ProfileRuleLink &link) { return link.accountKey || ofAccounts.contains(link.ruleId); });
  // Comes after the filter, so the keys run on without gaps: three remaining links get a0, a1 and
  // a2, whichever profiles they belong to.
  giveOrder(links);

  QSet<qint64> linked;
  QStringList linkIds;
  for (const ProfileRuleLink &link : links) {
    linked.insert(link.ruleId);
    linkIds.append(ruleLinkId(link));
  }
  rules.removeIf([&](const Rule &rule) { return !linked.contains(rule.id); });

  upsertAll(database, "rules", ruleColumns, rules);
  // The accounts' rules were taken out of the list above, so their ids must be added here or they
  // would be deleted.
  execute(database, "DELETE FROM rules WHERE id NOT IN (SELECT value FROM json_each(:1))",
          idsOf(rules) + ofAccounts.values());
  upsertAll(database, "profile_rule_mapping", storedRuleLinkColumns, links);
  execute(database,
          "DELETE FROM profile_rule_mapping WHERE account_key IS NULL AND id NOT IN (SELECT value FROM json_each(:1))",
          linkIds);
}

QCoro::Task<> saveAllProfileData(AppDatabase &database, MigrationData data) {
  // Without this, empty data would clear the scripts, the proxy groups and the profiles' rules.
  if (data.profiles.isEmpty() && data.scripts.isEmpty() && data.rules.isEmpty() && data.links.isEmpty()) co_return;
  const auto save = [=](const QSqlDatabase &opened) {
    upsertAll(opened, "profiles", profileColumns, data.profiles);
    replaceScripts(opened, data.scripts);
    replaceProfileRules(opened, data.rules, data.links);
    replaceProxyGroups(opened, data.proxyGroups);
  };
  co_await database.write(changedTables, save);
}
