#include "sign_in_tools.h"

#include "app_log.h"
#include "credential_store.h"
#include "failure_type.h"
#include "gateway_device.h"
#include "offline_cache.h"
#include "remembered_login_service.h"
#include "shared_result.h"

SavedSession savedSessionOf(const SignedInSession &session) {
  return {.endpoint = session.endpoint,
          .token = session.token,
          .authData = session.authData,
          .isAdmin = session.isAdmin,
          .secure = session.secure};
}

QCoro::Task<SignedInSession> restoreSession(const SignInTools &tools, SavedSession saved, Wanted wanted) {
  const auto session = co_await whileWanted(wanted, outcomeOf(tools.requests.restoreSession(saved, wanted)));
  if (isRejection(session.failure)) {
    const SharedResult<> removed(tools.offline.remove());
    co_await whileWanted(wanted, tools.remembered.invalidateSession());
    co_await whileWanted(wanted, outcomeOf(removed.join()));
  }
  SignedInSession restored = session.get();
  restored.token = co_await whileWanted(wanted, takeOverToken(tools, restored.token, restored.subscription, wanted));
  co_return restored;
}

// Until the new one is saved, the next start looks for the device's record under the former.
QCoro::Task<QString> takeOverToken(const SignInTools &tools, QString former, AccountSubscription subscription,
                                   Wanted exists) {
  const QString token = subscription.token.value_or(former);
  if (token == former) co_return token;
  co_await whileWanted(exists, tools.device.copyDeviceRecord(former, token));
  const QString email = tools.remembered.snapshotProvider.read().prefill.email;
  const auto kept = co_await whileWanted(exists, outcomeOf(tools.store.refreshToken(email, former, token)));
  if (kept.failure)
    appLog("cache refreshed XBoard subscription failed: " + failureText(kept.failure), LogLevel::warning);
  co_await tools.device.discardDeviceRecord(former, tools.device.claimDeviceRecord(former));
  co_return token;
}
