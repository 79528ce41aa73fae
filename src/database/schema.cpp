#include "schema.h"

#include "columns.h"
#include "legacy_rule.h"
#include "order_key.h"

static constexpr int currentVersion = 4;

static constexpr auto profilesTable =
    R"(CREATE TABLE IF NOT EXISTS "profiles" ("id" INTEGER NOT NULL, "label" TEXT NOT NULL,
  "current_group_name" TEXT NULL, "url" TEXT NOT NULL, "last_update_date" INTEGER NULL,
  "overwrite_type" TEXT NOT NULL, "script_id" INTEGER NULL, "match_target" TEXT NULL,
  "auto_update_duration_millis" INTEGER NOT NULL, "subscription_info" TEXT NULL,
  "auto_update" INTEGER NOT NULL CHECK ("auto_update" IN (0, 1)), "selected_map" TEXT NOT NULL,
  "unfold_set" TEXT NOT NULL, "order" INTEGER NULL, PRIMARY KEY ("id")))";

static constexpr auto scriptsTable =
    R"(CREATE TABLE IF NOT EXISTS "scripts" ("id" INTEGER NOT NULL, "label" TEXT NOT NULL,
  "last_update_time" INTEGER NOT NULL, PRIMARY KEY ("id")))";

static constexpr auto rulesTable =
    R"(CREATE TABLE IF NOT EXISTS "rules" ("id" INTEGER NOT NULL, "rule_action" TEXT NOT NULL, "content" TEXT NULL,
  "rule_target" TEXT NULL, "rule_provider" TEXT NULL, "sub_rule" TEXT NULL,
  "no_resolve" INTEGER NOT NULL DEFAULT 0 CHECK ("no_resolve" IN (0, 1)),
  "src" INTEGER NOT NULL DEFAULT 0 CHECK ("src" IN (0, 1)), PRIMARY KEY ("id")))";

static constexpr auto ruleLinksTable = R"(CREATE TABLE IF NOT EXISTS "profile_rule_mapping" ("id" TEXT NOT NULL,
  "profile_id" INTEGER NULL REFERENCES profiles (id) ON DELETE CASCADE,
  "rule_id" INTEGER NOT NULL REFERENCES rules (id) ON DELETE CASCADE, "account_key" TEXT NULL,
  "scene" TEXT NULL, "order" TEXT NULL, PRIMARY KEY ("id")))";

static constexpr auto ruleAccountsTable =
    R"(CREATE TABLE IF NOT EXISTS "profile_rule_accounts" ("profile_id" INTEGER NOT NULL, "account_key" TEXT NOT NULL,
  PRIMARY KEY ("profile_id")))";

static constexpr auto proxyGroupsTable = R"(CREATE TABLE IF NOT EXISTS "proxy_groups" ("id" INTEGER NOT NULL,
  "profile_id" INTEGER NULL REFERENCES profiles (id) ON DELETE CASCADE, "name" TEXT NOT NULL,
  "type" TEXT NOT NULL, "proxies" TEXT NULL, "use" TEXT NULL, "url" TEXT NULL, "interval" INTEGER NULL,
  "timeout" INTEGER NULL, "max_failed_times" INTEGER NULL, "lazy" INTEGER NULL CHECK ("lazy" IN (0, 1)),
  "disable_u_d_p" INTEGER NULL CHECK ("disable_u_d_p" IN (0, 1)), "filter" TEXT NULL,
  "exclude_filter" TEXT NULL, "exclude_type" TEXT NULL, "expected_status" TEXT NULL,
  "include_all" INTEGER NULL CHECK ("include_all" IN (0, 1)),
  "include_all_proxies" INTEGER NULL CHECK ("include_all_proxies" IN (0, 1)),
  "include_all_providers" INTEGER NULL CHECK ("include_all_providers" IN (0, 1)),
  "hidden" INTEGER NULL CHECK ("hidden" IN (0, 1)), "icon" TEXT NULL, "order" TEXT NULL, PRIMARY KEY ("id")))";

static constexpr auto iconRecordsTable =
    R"(CREATE TABLE IF NOT EXISTS "icon_records" ("url" TEXT NOT NULL, "last_accessed" INTEGER NOT NULL,
  PRIMARY KEY ("url")))";

static constexpr auto ruleTargetIndex = "CREATE INDEX IF NOT EXISTS idx_rule_target ON rules (rule_target)";

// The statements are kept by SQLite as they are run, so their line breaks go.
static void create(const QSqlDatabase &database, const char *statement) {
  execute(database, QString(statement).simplified());
}

static void createTables(const QSqlDatabase &database) {
  for (const char *table :
       {profilesTable, scriptsTable, rulesTable, ruleLinksTable, ruleAccountsTable, proxyGroupsTable, iconRecordsTable})
    create(database, table);
}

static void createIndexes(const QSqlDatabase &database) {
  create(database, ruleTargetIndex);
  create(database, R"(CREATE INDEX IF NOT EXISTS idx_profile_scene_order
                      ON profile_rule_mapping (profile_id, scene, "order"))");
  create(database, R"(CREATE INDEX IF NOT EXISTS idx_profile_name_order ON proxy_groups (profile_id, name, "order"))");
  create(database, "CREATE INDEX IF NOT EXISTS last_accessed_url ON icon_records (last_accessed, url)");
}

// None if there is no such table.
static QStringList columnsOf(const QSqlDatabase &database, const QString &table) {
  QStringList columns;
  QSqlQuery query = execute(database, "SELECT name FROM pragma_table_info(:1)", table);
  while (next(query)) columns.append(query.value(0).toString());
  return columns;
}

static void addColumnIfMissing(const QSqlDatabase &database, const QString &table, const QString &column,
                               const QString &type) {
  if (columnsOf(database, table).contains(column)) return;
  execute(database, QStringLiteral("ALTER TABLE \"%1\" ADD COLUMN \"%2\" %3").arg(table, column, type));
}

// Rules used to stand with the greatest order first.
static void rekeyRuleLinksOrder(const QSqlDatabase &database) {
  auto links = selectAll<ProfileRuleLink>(database, ruleLinkColumns,
                                          "FROM profile_rule_mapping ORDER BY scene, \"order\" DESC, id DESC");
  const QStringList keys = generateOrderKeys(links.size());
  for (qsizetype i = 0; i < links.size(); ++i) links[i].order = keys[i];
  execute(database, "DELETE FROM profile_rule_mapping");
  upsertAll(database, "profile_rule_mapping", storedRuleLinkColumns, links);
}

// Whether the links stand in the order that the function above gives them.
static bool areRuleLinksRekeyed(const QSqlDatabase &database) {
  QStringList keys;
  QSqlQuery query = execute(database, "SELECT \"order\" FROM profile_rule_mapping ORDER BY scene, \"order\"");
  while (next(query)) keys.append(query.value(0).toString());
  return keys == generateOrderKeys(keys.size());
}

// Rules used to be one line of text each, in the column "value".
static void convertLegacyRules(const QSqlDatabase &database) {
  create(database, rulesTable);
  if (!columnsOf(database, "rules").contains("value")) return;
  addColumnIfMissing(database, "rules", "rule_action", "TEXT NOT NULL DEFAULT ''");
  for (const char *column : {"content", "rule_target", "rule_provider", "sub_rule"})
    addColumnIfMissing(database, "rules", column, "TEXT");
  for (const char *column : {"no_resolve", "src"})
    addColumnIfMissing(database, "rules", column, "INTEGER NOT NULL DEFAULT 0");

  QList<Rule> rules;
  QSqlQuery lines = execute(database, "SELECT id, value FROM rules WHERE rule_action = ''");
  while (next(lines)) rules.append(parseLegacyRuleLine(lines.value(1).toString(), lines.value(0).toLongLong()));
  lines.finish();
  for (const Rule &rule : rules)
    execute(database,
            "UPDATE rules SET rule_action = :2, content = :3, rule_target = :4, rule_provider = :5, sub_rule = :6, "
            "no_resolve = :7, src = :8 WHERE id = :1",
            rule.id, rule.ruleAction, rule.content, rule.ruleTarget, rule.ruleProvider, rule.subRule, rule.noResolve,
            rule.src);
  execute(database, "ALTER TABLE rules DROP COLUMN value");
  create(database, ruleTargetIndex);
}

// An older program may have been stopped between any two of these steps, so each looks what is there.
static void upgrade(const QSqlDatabase &database, int from) {
  addColumnIfMissing(database, "profile_rule_mapping", "account_key", "TEXT NULL");
  create(database, ruleAccountsTable);
  if (from < 3) addColumnIfMissing(database, "profiles", "match_target", "TEXT NULL");
  if (from >= 2) return;
  // Links that have their new order already would be turned round by a second time. Before the upgrade had begun, such
  // keys mean nothing.
  const bool hadBegun = !columnsOf(database, "icon_records").isEmpty();
  create(database, proxyGroupsTable);
  create(database, iconRecordsTable);
  if (!hadBegun || !areRuleLinksRekeyed(database)) rekeyRuleLinksOrder(database);
  convertLegacyRules(database);
}

static int storedVersion(const QSqlDatabase &database) {
  QSqlQuery query = execute(database, "PRAGMA user_version");
  next(query);
  return query.value(0).toInt();
}

void bringUpToDate(const QSqlDatabase &database) {
  const int stored = storedVersion(database);
  if (stored == currentVersion) return;
  if (stored > currentVersion)
    throw DatabaseError(
        DatabaseError::Code::newerSchema,
        QStringLiteral("Database schema %1 is newer than supported schema %2.").arg(stored).arg(currentVersion));

  SqlTransaction transaction(database);
  const bool isNew = stored == 0;
  if (isNew) createTables(database);
  upgrade(database, stored);
  if (isNew) createIndexes(database);
  execute(database, QStringLiteral("PRAGMA user_version = %1").arg(currentVersion));
  transaction.commit();
}
