#include "sign_in_tools.h"

#include "failure_as.h"
#include "failures.h"
#include "remembered_login_service.h"

QCoro::Task<SignedInSession> restoreSession(const SignInTools &tools, SavedSession saved, Wanted wanted) {
  const auto session = co_await whileWanted(wanted, outcomeOf(tools.requests.restoreSession(saved, wanted)));
  if (isRejection(session.failure)) co_await whileWanted(wanted, tools.remembered.invalidateSession());
  co_return session.get();
}

bool isRejection(const std::exception_ptr &failure) {
  const auto *refusal = failure ? failureAs<XboardAuthException>(failure) : nullptr;
  return refusal && refusal->kind == XboardAuthFailure::authenticationRejected;
}
