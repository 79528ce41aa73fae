#pragma once

#include <QQmlEngine>

#include "profile_tools.h"
#include "provider.h"
#include "records/account.h"
#include "records/profiles.h"
#include "saved_login.h"
#include "shared_task.h"
#include "sign_in_surroundings.h"

class AppController;
struct AppState;
class CredentialStore;
class GatewayDevice;
class LoginRequests;
struct OfflineCache;
class OfflineCacheStore;
class Preferences;
class RememberedLoginService;
class SecureGatewayClient;
class SubscriptionSnapshotState;
class TimeBudget;

// What the login page begins with.
struct LoginForm {
  LoginPrefill prefill;
  LoginChoices choices;
  QString sessionEmail;           // whose session is saved: he gets in without his password; empty if there is none
  bool offlineAvailable = false;  // what the program remembers suffices to work without the backend
  bool operator==(const LoginForm &) const = default;
};

struct SignInTools {
  AppState &state;
  AppController &app;
  Preferences &preferences;
  CredentialStore &store;
  RememberedLoginService &remembered;
  OfflineCacheStore &offline;
  LoginRequests &requests;
  SecureGatewayClient &gateway;
  GatewayDevice &device;
  SubscriptionSnapshotState &snapshots;
  SignInSurroundings surroundings;
};

// Who is signed in: how he gets in, stays in over the end of the program, and out again.
class AuthSessionController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(SignInStage stage READ stage NOTIFY stageChanged)

 public:
  // What the window shows: that the saved login is checked, the login page, or the main view.
  enum class SignInStage { loading, login, home };
  Q_ENUM(SignInStage)

  explicit AuthSessionController(SignInTools tools);

  SignInStage stage() const { return stageProvider.read(); }

  Provider<SignInStage> stageProvider;
  Provider<bool> offlineAvailableProvider;
  Computed<LoginForm> formProvider;

  // Once at the start: signs in with what is saved, if the user has chosen that.
  QCoro::Task<> begin();

  // The program's start isn't complete before the core has its first document. The account's profile waits for that,
  // but not for ever, and comes later then.
  void completeStart();
  QCoro::Task<ApplicationReadiness> readiness() const;

  // For the login page. Both sign in, keep the choices for the next start and end with the main view. They throw
  // XboardAuthException, which has a text for the user and perhaps what is known of a failed connection.
  QCoro::Task<> login(QString email, QString password, LoginChoices choices);
  QCoro::Task<> rememberedLogin(QString email, LoginChoices choices);  // whose session is saved

  // A box of the login page was cleared. If that can't be written down, the user is told.
  void forgetRememberedLogin();
  void disableAutomaticLogin();

  // Goes on without the backend, with what the program remembers of the account; and back to it. Offline mode lasts
  // over the end of the program. What can't be done leaves all as it was, and the user is told why.
  QCoro::Task<> enterOfflineMode();
  QCoro::Task<> tryRememberedLogin();

  // Ends with the login page. Throws NetworkCleanupException if the computer can't get its network settings back; the
  // user is then still signed in and may try again. A call while it runs does nothing.
  QCoro::Task<> logout();
  bool isLoggingOut() const { return m_isLoggingOut; }

  // What the backend has of the account now, its nodes included; tells whether it came. The forced one also waits for
  // a change that was just made, such as a purchase, and leaves the nodes out.
  QCoro::Task<bool> reloadSubscriptionInfo();
  QCoro::Task<bool> refreshSubscriptionForced();
  // Traffic and expiry alone.
  QCoro::Task<bool> refreshSubscriptionView();

 signals:
  void stageChanged();
  // A text for the user, in place of the one that is shown; see ToastHost::showNow.
  void noticeWanted(const QString &text);
  // Somebody has just come in, so that it's time to look for announcements.
  void announcementCheckWanted();

 private:
  Wanted beginChange();

  // In
  QCoro::Task<QString> restoreLogin(Wanted wanted);
  QCoro::Task<> signIn(QString event, LoginPrefill login, LoginChoices choices, QCoro::Task<SignedInSession> request);
  QCoro::Task<SignedInSession> restoreSessionOf(QString email, Wanted wanted);
  QCoro::Task<SignedInSession> restoreSession(SavedSession saved, Wanted wanted);
  void enter(const SignedInSession &session, const QString &email);
  QCoro::Task<> keepLogin(LoginPrefill login, LoginChoices choices, SavedSession session);
  QCoro::Task<> forgetOfflineMode();
  QCoro::Task<> syncProfile();
  QCoro::Task<bool> reloadNodes();
  QCoro::Task<> loadNodes();
  void tellOfFailedSync(const std::exception_ptr &failure);
  QCoro::Task<> tellUnlessDone(QCoro::Task<bool> change);

  // Still in
  QCoro::Task<bool> refreshAccount(bool force);
  QCoro::Task<bool> refreshNow(AccountSubscription known, bool force, Wanted wanted);
  QCoro::Task<bool> refreshOnce(AccountSubscription known, bool mustDiffer, Wanted wanted);
  QCoro::Task<> takeOverToken(QString former, QString token);

  // Without the backend
  Wanted sameSession() const;
  QCoro::Task<> tellOfFailure(QCoro::Task<> change);
  QCoro::Task<> writeOfflineCache();
  QCoro::Task<> keepForOffline();
  QCoro::Task<std::optional<OfflineCache>> usableOfflineCache();
  QCoro::Task<bool> resumeOfflineMode(Wanted wanted);
  QCoro::Task<> tryToGoOffline();
  void goOffline(const OfflineCache &cache);
  void showOffline(const SignedInSession &session, const QString &rulesKey, const QList<ServerNode> &nodes);
  QCoro::Task<> routeOffline();
  QCoro::Task<> tryToReturn();
  QCoro::Task<std::optional<Profile>> syncBeforeReturn(Wanted wanted);
  void comeBack(const SignedInSession &session, const std::optional<Profile> &profile);

  // Out
  QCoro::Task<> leave();
  QCoro::Task<> closeSavedSession();
  QCoro::Task<> restoreNetwork();
  QCoro::Task<> revokeDevice(TimeBudget patience);
  QCoro::Task<> removeTraces(QStringList sources);
  QCoro::Task<> clearPreferences(Json removed);

  const SignInTools m_tools;
  AppState &m_state;
  StillWanted m_changes;  // sign-ins and sign-outs: the latest counts
  Wanted m_present = m_changes.begin();
  SharedTask<bool> m_refresh;
  bool m_isLoggingOut = false;
  const SharedResult<> m_startCompleted;
  Existence m_exists;
};

// The backend knows the account, and refuses it.
bool isRejection(const std::exception_ptr &failure);
