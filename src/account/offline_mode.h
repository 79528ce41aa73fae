#pragma once

#include "profile_tools.h"
#include "provider.h"
#include "records/profiles.h"
#include "sign_in_tools.h"

struct OfflineCache;

// Going on without the backend, with what the program remembers of the account, and coming back to it. It lasts over
// the end of the program.
class OfflineMode {
 public:
  using Readiness = std::function<QCoro::Task<ApplicationReadiness>()>;  // once the core has its first document

  OfflineMode(const SignInTools &tools, SignInCourse &course, Readiness readiness);

  // Writes down what is needed for it, as the account is now.
  QCoro::Task<> keep();

  // At the start, if the user has left it that way; tells whether he has.
  QCoro::Task<bool> resume(Wanted wanted);
  // What can't be done leaves all as it was, and throws a failure with a text for the user. After a rejection he has to
  // sign in.
  QCoro::Task<> enter();
  QCoro::Task<> leave();

  // The next start won't be offline.
  QCoro::Task<> forget();

 private:
  Wanted untilAccountChanges() const;
  QCoro::Task<> writeCache();
  QCoro::Task<std::optional<OfflineCache>> usableCache();
  void begin(const OfflineCache &cache);
  void show(const SignedInSession &session, const QString &rulesKey, const QList<ServerNode> &nodes);
  QCoro::Task<> route();
  QCoro::Task<std::optional<Profile>> syncBeforeReturn(Wanted wanted);

  const SignInTools &m_tools;
  AppState &m_state;
  SignInCourse &m_course;
  const Readiness m_readiness;
  std::optional<SavedSession> m_former;  // before he went offline: he may not want to be remembered
  Existence m_exists;
};
