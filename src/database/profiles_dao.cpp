/*
 * Pairs each statement with the tables it reads or changes and hands both to AppDatabase. Reads
 * come back as a Query, which runs when it is read or watched; writes go straight to the
 * database's queue. The lambdas capture by value because they run on the worker's thread, after
 * the method may have returned.
 */
#include "profiles_dao.h"

#include "columns.h"

// What belongs to a deleted profile counts as changed too.
static constexpr Tables changedByDelete = Table::profiles | Table::ruleLinks | Table::proxyGroups;

Query<QList<Profile>> ProfilesDao::selectAllOrdered() const {
  return {m_database, Table::profiles, [](const QSqlDatabase &database) {
            // Profiles without an order come last, and the id settles ties, so the list doesn't
            // jump between reads.
            return selectAll<Profile>(database, profileColumns, "FROM profiles ORDER BY \"order\" NULLS LAST, id");
          }};
}

QCoro::Task<> ProfilesDao::replaceAll(QList<Profile> profiles) const {
  QList<qint64> ids;
  for (Profile &profile : profiles) {
    // The count of ids so far is the profile's index: the first gets 0, the second 1.
    profile.order = ids.size();
    ids.append(profile.id);
  }
  return m_database.write(changedByDelete, [=](const QSqlDatabase &database) {
    upsertAll(database, "profiles", profileColumns, profiles);
    // An empty list deletes all profiles.
    execute(database, "DELETE FROM profiles WHERE id NOT IN (SELECT value FROM json_each(:1))", ids);
  });
}

QCoro::Task<> ProfilesDao::upsertProfile(Profile profile) const {
  return m_database.write(Table::profiles, [=](const QSqlDatabase &database) {
    // Writes the order too, so the record should carry the one it was read with if its place is to
    // stay.
    upsertAll<Profile>(database, "profiles", profileColumns, {profile});
  });
}

QCoro::Task<> ProfilesDao::deleteProfile(qint64 id) const {
  return m_database.write(changedByDelete, [=](const QSqlDatabase &database) {
    execute(database, "DELETE FROM profiles WHERE id = :1", id);
  });
}

Query<std::optional<Script>> ScriptsDao::scriptById(qint64 id) const {
  return {m_database, Table::scripts, [=](const QSqlDatabase &database) -> std::optional<Script> {
            const auto scripts = selectAll<Script>(database, scriptColumns, "FROM scripts WHERE id = :1", id);
            // The id is the key, so there is one row at most.
            return scripts.isEmpty() ? std::nullopt : std::optional(scripts.first());
          }};
}

Query<QList<ProxyGroup>> ProxyGroupsDao::groupsOfProfile(qint64 profileId) const {
  return {m_database, Table::proxyGroups, [=](const QSqlDatabase &database) {
            return selectAll<ProxyGroup>(database, proxyGroupColumns,
                                         "FROM proxy_groups WHERE profile_id = :1 ORDER BY \"order\" NULLS LAST",
                                         profileId);
          }};
}
