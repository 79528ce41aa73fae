#pragma once

#include "query.h"
#include "records/profiles.h"
#include "records/rules.h"

class ProfilesDao {
 public:
  explicit ProfilesDao(AppDatabase &database) : m_database(database) {}

  // In the order of the user's list.
  Query<QList<Profile>> selectAllOrdered() const;

  // Makes the given list the whole list, in its order.
  QCoro::Task<> replaceAll(QList<Profile> profiles) const;
  QCoro::Task<> upsertProfile(Profile profile) const;
  // The profile's rules, groups and account stay, since it may be put back.
  QCoro::Task<> deleteProfile(qint64 id) const;

 private:
  AppDatabase &m_database;
};

class ScriptsDao {
 public:
  explicit ScriptsDao(AppDatabase &database) : m_database(database) {}

  Query<std::optional<Script>> scriptById(qint64 id) const;

 private:
  AppDatabase &m_database;
};

class ProxyGroupsDao {
 public:
  explicit ProxyGroupsDao(AppDatabase &database) : m_database(database) {}

  Query<QList<ProxyGroup>> groupsOfProfile(qint64 profileId) const;

 private:
  AppDatabase &m_database;
};
