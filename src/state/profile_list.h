#pragma once

#include "app_database.h"
#include "live_state.h"
#include "waiting.h"

// The profiles as the program shows them. A change shows at once and is then written down.
class ProfileList : public QObject {
  Q_OBJECT
 public:
  ProfileList(LiveState &state, AppDatabase &database);

  // Shows what the database holds, now and after each change there.
  void begin();

  // Stores the profile in place of the one with its id, or as the first. Its label gets a number if another profile has
  // the same. Throws when it can't be written down; the list then shows the former one again.
  QCoro::Task<> putProfile(Profile profile);
  // The same for one that goes. Its file stays.
  QCoro::Task<> removeProfile(qint64 id);

 private:
  void putBack(const Profile &written, const std::optional<Profile> &former);

  LiveState &m_state;
  AppDatabase &m_database;
  Existence m_exists;
};

// The label, or one with a number behind it if another profile has it.
QString uniqueProfileLabel(const QList<Profile> &profiles, QString label, qint64 id);

// What the profile is called: its label, or its id if that is blank.
QString displayLabel(const Profile &profile);
