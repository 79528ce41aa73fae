#pragma once

#include <QCoroTask>
#include <QQmlEngine>

#include "provider.h"

// What the login form is filled with.
struct LoginPrefill {
  QString email;
  QString password;
  bool operator==(const LoginPrefill &) const = default;
};

// What the user wants of the next start. Automatic login includes that he is remembered.
struct LoginChoices {
  bool rememberMe = false;
  bool autoLogin = false;
  bool operator==(const LoginChoices &) const = default;
};

// What the login page begins with.
struct LoginForm {
  LoginPrefill prefill;
  LoginChoices choices;
  QString sessionEmail;           // whose session is saved: he gets in without his password; empty if there is none
  bool offlineAvailable = false;  // what the program remembers suffices to work without the backend
  bool operator==(const LoginForm &) const = default;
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

  SignInStage stage() const { return stageProvider.read(); }

  Provider<SignInStage> stageProvider;
  Provider<LoginForm> formProvider;

  // For the login page. Both sign in, keep the choices for the next start and end with the main view. They throw
  // XboardAuthException, which has a text for the user and perhaps what is known of a failed connection.
  QCoro::Task<> login(QString email, QString password, LoginChoices choices);
  QCoro::Task<> rememberedLogin(QString email, LoginChoices choices);  // whose session is saved

  // A box of the login page was cleared. If that can't be written down, the user is told.
  void forgetRememberedLogin();
  void disableAutomaticLogin();

  // Ends with the login page. Throws NetworkCleanupException if the computer can't get its network settings back; the
  // user is then still signed in and may try again. A call while it runs does nothing.
  QCoro::Task<> logout();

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
};
