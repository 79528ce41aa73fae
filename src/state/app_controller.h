#pragma once

#include "live_state.h"
#include "waiting.h"

// The same for two sessions of one sign-in, whatever else the backend told with them.
QString sessionSnapshotKey(const SignedInSession &session);

// While the account that is signed in now still is, whatever was loaded for it meanwhile.
Wanted whileSameAccount(Wanted exists, const LiveState &state);

// How an account is known besides the e-mail in its session.
struct AccountNames {
  QString rulesKey = {};
  QString loginName = {};
};

// Signs the account in and out of the program's state. All that was loaded for it is dropped first.
class AppController : public QObject {
  Q_OBJECT
 public:
  explicit AppController(LiveState &state) : m_state(state) {}

  // Gives the generation of the session.
  int publishSession(SignedInSession session, const AccountNames &names = {});
  void clearSession();

  // Does nothing unless the session is still the present one.
  void publishSubscription(const std::shared_ptr<const SignedInSession> &session, AccountSubscription subscription);

  void setOfflineMode(bool offline);

  // The backend refuses what was asked in the name of a session. Only the present one is told of.
  void takeRejection(const QString &authData);

 signals:
  // Loads under way for the session are no longer wanted.
  void sessionEnding();
  // What is kept for the account isn't either.
  void accountEnding();
  // It has expired, or was ended elsewhere. To try again is no help.
  void sessionRejected();

 private:
  int replaceSession(std::shared_ptr<const SignedInSession> session, std::optional<QString> rulesKey);

  LiveState &m_state;
};
