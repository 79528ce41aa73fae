#pragma once

#include "login_requests.h"
#include "rejection.h"
#include "sign_in_surroundings.h"

class AppController;
struct AppState;
class CredentialStore;
class ForegroundActionQueue;
class GatewayDevice;
class OfflineCacheStore;
class Preferences;
class RememberedLoginService;
class SecureGatewayClient;
class SubscriptionSnapshotState;

struct SignInTools {
  AppState &state;
  AppController &app;
  Preferences &preferences;
  const ForegroundActionQueue &foreground;
  CredentialStore &store;
  RememberedLoginService &remembered;
  OfflineCacheStore &offline;
  LoginRequests &requests;
  SecureGatewayClient &gateway;
  GatewayDevice &device;
  SubscriptionSnapshotState &snapshots;
  SignInSurroundings surroundings;
};

// Sign-ins, sign-outs and changes to offline mode follow one another, and the latest counts.
class SignInCourse {
 public:
  // What an earlier one still has to do is no longer wanted.
  Wanted begin() { return m_present = m_changes.begin(); }
  Wanted present() const { return m_present; }

  bool isLoggingOut = false;

 private:
  StillWanted m_changes;
  Wanted m_present = m_changes.begin();
};

SavedSession savedSessionOf(const SignedInSession &session);

// One that the backend refuses is forgotten, with what would let the user go on without the backend.
QCoro::Task<SignedInSession> restoreSession(const SignInTools &tools, SavedSession saved, Wanted wanted);

// The account gets another token with a new subscription address, and goes by it here too. Gives the one that holds.
QCoro::Task<QString> takeOverToken(const SignInTools &tools, QString former, AccountSubscription subscription,
                                   Wanted exists);
