#include "app_controller.h"
#include "app_log.h"
#include "app_state.h"
#include "auth_session_controller.h"
#include "failure_type.h"
#include "failures.h"
#include "gateway_client.h"
#include "offline_cache.h"
#include "preferences.h"
#include "remembered_login_service.h"
#include "time_limit.h"

using namespace std::chrono_literals;

QCoro::Task<> AuthSessionController::logout() {
  if (m_course.isLoggingOut) co_return;
  m_course.isLoggingOut = true;
  m_course.begin();
  const auto left = co_await whileWanted(m_exists, outcomeOf(leave()));
  m_course.isLoggingOut = false;
  if (!left.failure) co_return;
  diagEvent("auth.logout.network_cleanup.failed", {{"error_type", failureType(left.failure)}});
  left.get();
}

// Only the computer's network settings can call it off: the user would be without a network, and not know why.
QCoro::Task<> AuthSessionController::leave() {
  diagEvent("auth.logout.requested");
  const TimeBudget patience(7s);  // with a gateway that doesn't answer, on a slow computer too
  const auto [endpoint, token] = registeredAccount();
  m_refresh.reset();
  m_state.loadingProvider(LoadingTag::subscriptionProfile).stop();
  const SavedLoginSnapshot saved = m_tools.remembered.snapshotProvider.read();
  const auto offline = m_tools.offline.readUsable();
  const SharedResult<bool> closed(closeSavedSession());
  const auto restored = co_await whileWanted(m_exists, outcomeOf(restoreNetwork()));
  bool isForgotten = co_await whileWanted(m_exists, closed.join());
  // He stays signed in, and so does the next start.
  if (restored.failure && saved.session) detach(keepLogin(saved.prefill, saved.choices, *saved.session));
  if (restored.failure && offline)
    detach(tellOfFailure(m_tools.offline.bringBack(*offline, m_state.offlineModeProvider.read())));
  restored.get();
  if (!token.isEmpty()) co_await whileWanted(m_exists, revokeDevice(endpoint, token, patience));

  const QStringList sources = m_tools.surroundings.accountSources();
  m_tools.app.clearSession();
  m_tools.app.setOfflineMode(false);
  const bool isClean = co_await whileWanted(m_exists, removeTraces(sources));
  // On a full disk that has made room.
  if (!isForgotten) isForgotten = co_await whileWanted(m_exists, tellIfNotCleared(m_tools.offline.remove()));
  const SavedLoginSnapshot &kept = m_tools.remembered.snapshotProvider.read();
  diagEvent("auth.logout.completed", {{"remember_requested", kept.choices.rememberMe},
                                      {"email_present", !kept.prefill.email.isEmpty()},
                                      {"password_present", !kept.prefill.password.isEmpty()},
                                      {"storage_error", kept.storageError},
                                      {"cache_cleanup_failed", !isClean || !isForgotten}});
  stageProvider.set(SignInStage::login);
}

// All of it at once, and first of all, since the rest may take a while: if the program ends before it does, nobody gets
// in by what is left.
QCoro::Task<bool> AuthSessionController::closeSavedSession() {
  const SharedResult<bool> forgotten(tellIfNotCleared(m_tools.offline.remove()));
  const SharedResult<bool> revoked(m_tools.remembered.leaveSession());
  const auto routed = co_await whileWanted(m_exists, outcomeOf(m_tools.surroundings.leaveLoginRouting()));
  if (routed.failure) diagEvent("auth.routing.save_failed", {{"error_type", failureType(routed.failure)}});
  co_await whileWanted(m_exists, revoked.join());
  co_return co_await forgotten.join();
}

QCoro::Task<> AuthSessionController::restoreNetwork() {
  diagEvent("app.logout.cleanup.started");
  const auto restored = co_await whileWanted(m_exists, outcomeOf(m_tools.surroundings.restoreNetwork()));
  m_tools.surroundings.resumeNetwork();
  if (restored.failure) {
    diagEvent("app.logout.cleanup.failed", {{"error_type", failureType(restored.failure)}});
    throw NetworkCleanupException(qtTrId("networkCleanupFailed"));
  }
  diagEvent("app.logout.cleanup.completed");
}

// In offline mode only the saved session still knows by what the operator counts this device.
std::pair<QUrl, QString> AuthSessionController::registeredAccount() const {
  const auto session = m_state.sessionProvider.read();
  if (session && !isOfflineSession(*session)) return {session->endpoint, session->token};
  const auto saved = m_tools.remembered.snapshotProvider.read().session.value_or(SavedSession());
  return {saved.endpoint, saved.token};
}

// The gateway may take its time, or be out of reach. The device's record here goes all the same.
QCoro::Task<> AuthSessionController::revokeDevice(QUrl endpoint, QString token, TimeBudget patience) {
  const auto limit = std::clamp<std::chrono::milliseconds>(patience.remaining(), 1s, 5s);
  const auto revoked =
      co_await outcomeOf(withTimeLimit(m_tools.gateway.revokeDeviceCredential(endpoint, token), limit));
  if (revoked.failure) appLog("clear V2 device credential failed: " + failureText(revoked.failure), LogLevel::warning);
}

QCoro::Task<bool> AuthSessionController::removeTraces(QStringList sources) {
  for (const QString &source : sources) {
    const auto removed = co_await whileWanted(m_exists, outcomeOf(m_tools.surroundings.removeProfilesWithUrl(source)));
    if (removed.failure)
      appLog("clear XBoard subscription profile failed: " + failureText(removed.failure), LogLevel::warning);
  }
  co_return co_await tellIfNotCleared(m_tools.preferences.remove(ManagedProfileUrl::key));
}

QCoro::Task<bool> AuthSessionController::tellIfNotCleared(QCoro::Task<> removal) {
  const auto cleared = co_await outcomeOf(std::move(removal));
  if (cleared.failure) diagEvent("auth.logout.cache_cleanup.failed", {{"error_type", failureType(cleared.failure)}});
  co_return !cleared.failure;
}
