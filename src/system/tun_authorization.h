#pragma once

#include "core_rights.h"

struct AppState;

// TUN needs a core that runs as root. This asks the user to allow that, at most once for each time that he switches TUN
// on, and tells what it means for the connection that is being made.
class TunAuthorization {
 public:
  struct Core {
    std::function<QCoro::Task<AuthorizeCode>()> authorize;
    std::function<QString()> session;  // the name of the core's present run
  };

  TunAuthorization(AppState &state, Core core) : m_state(state), m_core(std::move(core)) {}

  // False if the core has to be restarted first: it was started before it had the rights. Throws when the system's
  // tools don't start.
  QCoro::Task<bool> authorizeTun(bool tunRequested, Wanted isCurrent);

 private:
  AppState &m_state;
  Core m_core;
  std::optional<QString> m_sessionWithoutRights;  // it ran when the user granted them
  Existence m_exists;
};
