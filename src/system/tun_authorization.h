#pragma once

#include "core_rights.h"

struct AppState;

// TUN needs a core that runs as root. This asks the user to allow that, at most once for each time that he switches TUN
// on, and tells what it means for the connection that is being made.
class TunAuthorization {
 public:
  struct Core {
    std::function<QCoro::Task<AuthorizeCode>(const QObject *asker)> authorize;
    std::function<QString()> session;  // the name of the core's present run
  };

  TunAuthorization(AppState &state, Core core, std::function<void(const QString &text)> tellUser)
      : m_state(state), m_core(std::move(core)), m_tellUser(std::move(tellUser)) {}

  // False if the core has to be restarted first: it was started before it had the rights. Throws when the system's
  // tools don't start.
  QCoro::Task<bool> authorizeTun(bool tunRequested, Wanted isCurrent);

  // The connection ends: if the user is being asked for his password, that ends too.
  void withdrawQuestion() { m_question.reset(); }

 private:
  AppState &m_state;
  Core m_core;
  std::function<void(const QString &text)> m_tellUser;
  std::unique_ptr<QObject> m_question;            // on the screen
  std::optional<QString> m_sessionWithoutRights;  // it ran when the user granted them
  Existence m_exists;
};
