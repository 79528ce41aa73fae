#include "app_controller.h"
#include "app_log.h"
#include "app_state.h"
#include "auth_session_controller.h"
#include "failure_type.h"
#include "failures.h"
#include "login_keys.h"
#include "offline_cache.h"
#include "preference_failure.h"
#include "preferences.h"
#include "remembered_login_service.h"
#include "subscription_snapshot_state.h"

// How the program goes on while nobody reaches the operator, and how it comes back.

// What is written is the present state, so that a slow answer never brings back an older one.
QCoro::Task<> AuthSessionController::writeOfflineCache() {
  SignedInSession session = *m_state.sessionProvider.read();
  session.subscription = m_state.accountSubscriptionProvider.read().value_or(session.subscription);
  return m_tools.offline.write(session, m_state.ruleAccountKeyProvider.read().value_or(QString()),
                               m_tools.surroundings.knownNodes());
}

QCoro::Task<> AuthSessionController::keepForOffline() {
  const auto session = m_state.sessionProvider.read();
  if (!session || isOfflineSession(*session) || m_isLoggingOut) co_return;
  const auto kept = co_await whileWanted(m_exists, outcomeOf(writeOfflineCache()));
  if (kept.failure)
    appLog("cache XBoard nodes failed: " + failureText(kept.failure), LogLevel::warning);
  else if (m_state.sessionProvider.read())
    offlineAvailableProvider.set(true);
}

QCoro::Task<std::optional<OfflineCache>> AuthSessionController::usableOfflineCache() {
  const auto cache = m_tools.offline.readUsable();
  if (!cache) co_return std::nullopt;
  const auto fits = co_await whileWanted(m_exists, outcomeOf(m_tools.surroundings.isCurrentProfileOf(cache->rulesKey)));
  co_return fits.value == true ? cache : std::nullopt;
}

// At the start, if the user has left it that way.
QCoro::Task<bool> AuthSessionController::resumeOfflineMode(Wanted wanted) {
  const auto cache = co_await whileWanted(wanted, usableOfflineCache());
  offlineAvailableProvider.set(cache.has_value());
  if (!m_tools.preferences.readOr(preference::offlineMode, false)) co_return false;
  if (cache)
    goOffline(*cache);
  else
    co_await forgetOfflineMode();
  co_return cache.has_value();
}

QCoro::Task<> AuthSessionController::enterOfflineMode() { return tellOfFailure(tryToGoOffline()); }
QCoro::Task<> AuthSessionController::tryRememberedLogin() { return tellOfFailure(tryToReturn()); }

QCoro::Task<> AuthSessionController::tellOfFailure(QCoro::Task<> change) {
  const auto changed = co_await whileWanted(m_exists, outcomeOf(std::move(change)));
  try {
    changed.get();
  } catch (const XboardAuthException &account) {
    emit noticeWanted(account.userMessage);
  } catch (const std::system_error &) {  // as on a full disk
    emit noticeWanted(preferenceFailure("write", changed.failure).what());
  } catch (const std::exception &other) {
    emit noticeWanted(other.what());
  }
}

// Until somebody signs in or out, or the backend tells more of the account after all.
Wanted AuthSessionController::sameSession() const {
  return [this, exists = Wanted(m_exists), present = m_present, session = m_state.sessionProvider.read()] {
    return exists() && present() && session == m_state.sessionProvider.read();
  };
}

QCoro::Task<> AuthSessionController::tryToGoOffline() {
  const Wanted unchanged = sameSession();
  const auto session = m_state.sessionProvider.read();
  if (session && !isOfflineSession(*session)) co_await whileWanted(unchanged, writeOfflineCache());
  const auto cache = co_await whileWanted(unchanged, usableOfflineCache());
  if (!cache) co_return emit noticeWanted(qtTrId("offlineCacheUnavailable"));

  const auto chosen =
      co_await whileWanted(m_exists, outcomeOf(m_tools.preferences.write(preference::offlineMode, true)));
  if (!unchanged() && !m_state.offlineModeProvider.read()) co_await whileWanted(m_exists, forgetOfflineMode());
  throwIfUnwanted(unchanged);
  chosen.get();
  goOffline(*cache);
}

void AuthSessionController::goOffline(const OfflineCache &cache) {
  beginChange();
  m_state.loadingProvider(LoadingTag::subscriptionProfile).stop();
  showOffline(offlineSessionFromCache(cache), cache.rulesKey, cache.nodes);
  offlineAvailableProvider.set(true);
  m_tools.surroundings.beginLoginRouting(true);
  detach(routeOffline());
  stageProvider.set(SignInStage::home);
}

void AuthSessionController::showOffline(const SignedInSession &session, const QString &rulesKey,
                                        const QList<ServerNode> &nodes) {
  changeTogether([&] {
    m_tools.app.publishSession(session, {.rulesKey = rulesKey});
    m_tools.app.setOfflineMode(true);
    m_tools.surroundings.useKeptNodes(nodes);
  });
}

// With the profile that is there.
QCoro::Task<> AuthSessionController::routeOffline() {
  const Wanted present = m_present;
  co_await whileWanted(present, readiness());
  const auto applied = co_await whileWanted(present, outcomeOf(m_tools.surroundings.applyProfile()));
  if (applied.failure) diagEvent("auth.offline.apply_failed", {{"error_type", failureType(applied.failure)}});
  co_await m_tools.surroundings.finishLoginRouting(applied.failure ? std::nullopt
                                                                   : m_state.currentProfileProvider.read());
}

QCoro::Task<> AuthSessionController::tryToReturn() {
  const Wanted unchanged = sameSession();
  const SavedLoginSnapshot saved = co_await whileWanted(unchanged, m_tools.remembered.load());
  if (!saved.session) co_return stageProvider.set(SignInStage::login);
  const auto restored = co_await whileWanted(unchanged, outcomeOf(restoreSession(*saved.session, unchanged)));
  if (isRejection(restored.failure)) {
    stageProvider.set(SignInStage::login);
    co_return emit noticeWanted(qtTrId("loginSessionExpired"));
  }
  const SignedInSession session = restored.get();

  // Offline mode lasts until the account's profile is there: what is in use until then goes on.
  const auto former = m_state.sessionProvider.read();
  const QString rulesKey = m_state.ruleAccountKeyProvider.read().value_or(QString());
  const auto nodes = m_tools.surroundings.knownNodes().value_or(QList<ServerNode>());
  const Wanted wanted = beginChange();
  m_tools.app.publishSession(session, {.loginName = saved.prefill.email});
  const auto profile = co_await whileWanted(wanted, outcomeOf(syncBeforeReturn(wanted)));
  if (profile.failure) showOffline(*former, rulesKey, nodes);
  comeBack(session, profile.get());
}

QCoro::Task<std::optional<Profile>> AuthSessionController::syncBeforeReturn(Wanted wanted) {
  const auto profile = co_await whileWanted(wanted, m_tools.surroundings.syncSubscriptionProfile(true));
  co_await whileWanted(wanted, m_tools.preferences.remove(preference::offlineMode));
  co_return profile;
}

void AuthSessionController::comeBack(const SignedInSession &session, const std::optional<Profile> &profile) {
  m_tools.app.setOfflineMode(false);
  m_tools.snapshots.seed(session.subscription);
  m_tools.surroundings.beginLoginRouting(true);
  detach(m_tools.surroundings.finishLoginRouting(profile));
  detach(loadNodes());
  emit announcementCheckWanted();
}
