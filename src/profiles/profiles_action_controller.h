#pragma once

#include "ids.h"
#include "profile_tools.h"
#include "records/profiles.h"
#include "serial_task_queue.h"
#include "shared_task.h"

struct AppState;
struct FetchedSubscription;
class ProfileChanges;
struct SecureProfile;

struct LoginSyncOptions {
  bool force = false;   // neither a sync that runs already will do nor a profile that has just been fetched
  bool direct = false;  // also in offline mode, for the way out of it
};

// What a sync may need to know besides the subscription's address.
struct ProfileSyncOptions {
  Wanted stillWanted = {};
  std::optional<QString> accountKey = {};  // whose the profile and its rules are from then on
  QString previousUrl = {};                // under which it may be listed; what is left there is removed
  QString label = {};                      // for a new profile
};

// Brings subscriptions into the program, and keeps them fresh. A profile is taken over whole or not at all: its file,
// its place in the list, the current profile and the core's document agree afterwards, and what others changed
// meanwhile stays.
class ProfilesActionController : public QObject {
  Q_OBJECT
 public:
  explicit ProfilesActionController(ProfileTools tools);

  // Makes the subscription of the account that is signed in the current profile. None if there is nothing to make of
  // it: without a plan, of which the user is told, in offline mode, and if the program's start isn't complete. Throws
  // XboardAuthException, and SupersededRequest as soon as the session has ended.
  QCoro::Task<std::optional<Profile>> syncSubscriptionProfile(LoginSyncOptions options = {});
  // The start took too long for the present session's sync: ask for it again once it is complete.
  bool isSyncDeferred() const;
  // Where the account's subscription may be listed. A sign-out removes the profiles with these addresses, and then what
  // ManagedProfileUrl remembers.
  QStringList accountSources() const;

  // Makes the subscription at an http or https address the current profile.
  QCoro::Task<Profile> syncUrlProfile(QString url, ProfileSyncOptions options = {});
  // The same for one that the gateway handed out.
  QCoro::Task<Profile> syncSecureSourceProfile(SecureProfile source, ProfileSyncOptions options = {});
  // A new profile, which becomes the current one if there is none.
  QCoro::Task<Profile> importProfileFromUrl(QString url);

  // What another account has left here, as one that never signed out. Its rules wait for it; a profile without an owner
  // stays. Disconnects if the current one is among them.
  QCoro::Task<> removeProfilesOfOthers(std::optional<QString> accountKey, Wanted stillWanted = {});
  // Whether that account may use the current profile: it belongs to it, or to none.
  QCoro::Task<bool> isCurrentProfileOf(QString accountKey);
  bool isAccountsOwn(const Profile &profile) const;  // that of the present account's plan
  // With their files. Disconnects if the current one is among them.
  QCoro::Task<> removeProfilesWithUrl(QString url, Wanted stillWanted = {});
  // Once at the start: a program that was killed in a sync has left files that belong to no listed profile.
  void removeStrayFiles() const;

  // Fetches anew what is old enough.
  QCoro::Task<> refreshDueProfiles();
  // For a profile whose file is missing.
  QCoro::Task<Profile> downloadSubscription(Profile profile);

 private:
  using Session = std::shared_ptr<const SignedInSession>;
  using Fetch = std::function<QCoro::Task<FetchedSubscription>(Profile found, Wanted wanted)>;

  // One way of a subscription into the program.
  struct Renewal {
    Profile profile;  // as it is listed, or a new one
    Fetch fetch;
    Wanted wanted = {};
    std::optional<QString> accountKey = {};
    std::function<bool()> becomesCurrent = [] { return false; };
    bool isListed = false;
  };
  QCoro::Task<Profile> renew(Renewal renewal);
  QCoro::Task<Profile> passSteps(const Renewal &renewal, ProfileChanges &changes);
  QCoro::Task<Profile> acceptDocument(const Renewal &renewal, FetchedSubscription fetched, ProfileChanges &changes);
  QCoro::Task<Profile> writeProfile(const Renewal &renewal, const FetchedSubscription &fetched,
                                    ProfileChanges &changes);

  // Syncs and removals. What runs "in turn" has the queue and never waits for it.
  QCoro::Task<Profile> sync(QString url, Fetch fetch, ProfileSyncOptions options);
  QCoro::Task<Profile> syncInTurn(QString url, Fetch fetch, ProfileSyncOptions options);
  QCoro::Task<Profile> syncKeptProfile(QString url, ProfileSyncOptions options);
  QCoro::Task<Profile> findOrCreate(QString url, ProfileSyncOptions options);
  QCoro::Task<> removeOthersInTurn(std::optional<QString> accountKey, Wanted wanted);
  QCoro::Task<std::optional<QString>> ownerOf(qint64 id);  // the key of the account, if a profile belongs to one
  void leaveCurrentProfile();
  QCoro::Task<> removeInTurn(QString url, Wanted wanted);
  QCoro::Task<> removeAll(QList<Profile> profiles, Wanted wanted);
  QCoro::Task<> removeProfile(qint64 id);
  Profile newProfile(const QString &url, const QString &label = {});
  QDateTime now() const;

  // After a sign-in
  QCoro::Task<std::optional<Profile>> syncWithPlan(Session session, bool force, Wanted wanted);
  QCoro::Task<std::optional<Profile>> syncAccount(Session session, bool force, Wanted wanted);
  QCoro::Task<Profile> syncSource(Session session, bool force, ProfileSyncOptions options);
  std::optional<Profile> freshProfile(const SignedInSession &session) const;
  void tellSkipped(const QString &reason) const;

  // Refreshes
  struct BackOff {
    int attempts = 0;
    qint64 failed = 0;  // these in Unix seconds
    qint64 retry = 0;
  };
  using BackOffKey = std::pair<qint64, QString>;  // id and address

  QCoro::Task<> refreshAll();
  QCoro::Task<> refreshInTurn(qint64 id, Wanted sameAccount);
  QCoro::Task<FetchedSubscription> fetchAnew(Profile profile, Wanted wanted);
  bool isRefreshDue(const Profile &profile) const;
  bool isRefreshAllowed(qint64 id) const;
  void recordRefreshFailure(const BackOffKey &key);

  const ProfileTools m_tools;
  AppState &m_state;
  IdGenerator m_ids;
  SerialTaskQueue m_queue;

  SharedTask<std::optional<Profile>> m_sync;
  std::optional<int> m_deferredGeneration;
  QStringList m_syncedSources;  // since the program started

  SharedTask<> m_refresh;
  StillWanted m_refreshes;  // one gives way to a sync
  StillWanted m_accounts;
  Wanted m_sameAccount = m_accounts.begin();
  QHash<BackOffKey, BackOff> m_backOff;
  Existence m_exists;
};
