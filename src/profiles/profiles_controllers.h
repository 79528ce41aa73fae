#pragma once

#include <QCoroTask>
#include <QTimer>
#include <memory>

#include "profile_tools.h"

class BackendControllers;
class CoreControllers;
class ProfilesActionController;
struct Services;
class SubscriptionSnapshotState;

// The subscriptions of the account and of the user.
class ProfilesControllers {
  struct Parts;
  const std::unique_ptr<Parts> m_parts;

 public:
  ProfilesControllers(const Services &services, AppDatabase &database, ProfileList &list, const AppPaths &paths,
                      CoreControllers &core, BackendControllers &backend, SignInFacts signIn = {});
  ~ProfilesControllers();

  // Looks now and every 20 minutes whether a profile is old enough to be fetched anew.
  void begin();

  // Asks the user whether he wants the subscription at this address, and brings it in. Any page can send addresses, so
  // he is asked about one at a time, and then only about the latest.
  QCoro::Task<> confirmAppLinkImport(QString url);

  ProfilesActionController &actions;
  SubscriptionSnapshotState &snapshots;

 private:
  QCoro::Task<> confirmAndImport(QString url);

  Existence m_exists;
};
