#pragma once

#include "connection_tools.h"

class SetupActionController;

// What one piece of work changes of profiles, and of the core because of them. It can be undone: each change only where
// it still stands, so that what others have done meanwhile stays.
class ProfileChanges {
 public:
  // The work ends with its owner, also in the middle.
  ProfileChanges(AppState &state, ProfileList &list, const AppPaths &paths, SetupActionController &connection,
                 Wanted ownerExists);

  QCoro::Task<> writeFile(qint64 id, QByteArray document);
  QCoro::Task<> applyToCore(Profile profile, Wanted stillWanted);
  QCoro::Task<> store(Profile profile);
  void makeCurrent(qint64 id);

  QCoro::Task<> undo();
  // The core may have got a profile that isn't the current one in the end.
  QCoro::Task<> bringCoreInStep();

 private:
  QCoro::Task<> takeBack(Profile stored, std::optional<Profile> former);
  QCoro::Task<> takeBackCurrent(qint64 id, std::optional<qint64> former);

  AppState &m_state;
  ProfileList &m_list;
  const AppPaths &m_paths;
  SetupActionController &m_connection;
  const Wanted m_ownerExists;
  std::vector<std::function<QCoro::Task<>()>> m_undo;
  bool m_coreAsked = false;
};

// What a subscription's renewal makes of a profile: its address, date and usage, and the label too if nobody has
// changed it since. All else, such as the choice of nodes, is the user's.
Profile withRenewal(Profile listed, const Profile &before, const Profile &renewed);
