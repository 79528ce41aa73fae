#include "sign_in_tools.h"

#include "offline_cache.h"
#include "remembered_login_service.h"
#include "shared_result.h"

QCoro::Task<SignedInSession> restoreSession(const SignInTools &tools, SavedSession saved, Wanted wanted) {
  const auto session = co_await whileWanted(wanted, outcomeOf(tools.requests.restoreSession(saved, wanted)));
  if (isRejection(session.failure)) {
    const SharedResult<> removed(tools.offline.remove());
    co_await whileWanted(wanted, tools.remembered.invalidateSession());
    co_await whileWanted(wanted, outcomeOf(removed.join()));
  }
  co_return session.get();
}
