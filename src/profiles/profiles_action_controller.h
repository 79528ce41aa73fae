#pragma once

#include <QObject>

#include "records/profiles.h"
#include "waiting.h"

struct SecureProfile;

// How far the program's start has come. Nothing is brought into the core before it is ready.
enum class ApplicationReadiness { pending, ready, timedOut, failed, disposed };

// What only the sign-in knows, which stands below.
struct SignInFacts {
  std::function<QCoro::Task<ApplicationReadiness>()> readiness = []() -> QCoro::Task<ApplicationReadiness> {
    co_return ApplicationReadiness::ready;
  };
  std::function<bool()> isSigningOut = [] { return false; };
};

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
  // Makes the subscription of the account that is signed in the current profile. None if there is nothing to make of
  // it: without a plan, of which the user is told, and while the program's start isn't complete. Throws
  // XboardAuthException, and SupersededRequest as soon as another session has begun or this one ends.
  QCoro::Task<std::optional<Profile>> syncSubscriptionProfile(LoginSyncOptions options = {});
  // The start took too long for the present session's sync: ask for it again once it is complete.
  bool isSyncDeferred() const;
  // Where the account's subscription may be listed. A sign-out removes the profiles with these addresses, and then the
  // preference "xboard.managed_profile_url".
  QStringList accountSources() const;

  // Makes the subscription at an http or https address the current profile.
  QCoro::Task<Profile> syncUrlProfile(QString url, ProfileSyncOptions options = {});
  // The same for one that the gateway handed out.
  QCoro::Task<Profile> syncSecureSourceProfile(SecureProfile source, ProfileSyncOptions options = {});

  // Disconnects if the current profile belongs to another account.
  QCoro::Task<> guardCurrentProfileAccount(std::optional<QString> accountKey, Wanted stillWanted = {});
  // With their files. Disconnects if the current one is among them.
  QCoro::Task<> removeProfilesWithUrl(QString url, Wanted stillWanted = {});

  // Fetches anew what is old enough.
  QCoro::Task<> refreshDueProfiles();
};
