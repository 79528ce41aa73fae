#pragma once

#include <QCoroTask>

#include "records/account.h"
#include "records/profiles.h"
#include "selection_paths.h"

class Preferences;

// Names an account with its plan, under which its routing is kept; empty if too little is known of it.
QString localRoutingAccountKey(const AccountSubscription &account);

// The mode and the choices of nodes of each account that signs in here, and which profile is whose.
class SavedRoutings {
 public:
  explicit SavedRoutings(Preferences &preferences) : m_preferences(preferences) {}

  // The latest, whether or not it could be written down. None if there is nothing that can be read.
  std::optional<SavedRouting> read(const QString &accountKey) const;
  QCoro::Task<> write(QString accountKey, SavedRouting routing);

  bool isBoundTo(const QString &accountKey, const Profile &profile) const;
  QCoro::Task<> bindTo(QString accountKey, Profile profile);

 private:
  Preferences &m_preferences;
  QHash<QString, SavedRouting> m_latest;  // by account
};
