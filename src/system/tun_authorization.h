#pragma once

#include "core_rights.h"
#include "provider.h"

struct AppState;

// TUN needs a core that runs as root. This asks the user to allow that, at most once for each time that he switches TUN
// on, and tells what it means for the connection that is being made.
class TunAuthorization {
 public:
  struct Core {
    std::function<QCoro::Task<AuthorizeCode>(const QObject *asker)> authorize;
    std::function<QString()> session;  // the name of the core's present run
  };

  TunAuthorization(AppState &state, Core core, std::function<void(const QString &text)> tellUser);

  // False if the core has to be restarted first: it was started before it had the rights. Throws when the system's
  // tools don't start.
  QCoro::Task<bool> authorizeTun(bool tunRequested, Wanted isCurrent);

  // Nobody needs the rights any more: if the user is being asked for his password, that ends.
  void withdrawQuestion() { m_question.reset(); }

 private:
  AppState &m_state;
  Core m_core;
  std::function<void(const QString &text)> m_tellUser;
  Computed<bool> m_isNeeded;                      // there is a connection with TUN, or will be
  std::unique_ptr<QObject> m_question;            // on the screen
  std::optional<QString> m_sessionWithoutRights;  // it ran when the user granted them
  Existence m_exists;
};
