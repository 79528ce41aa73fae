#include "offline_mode.h"

#include "app_controller.h"
#include "app_log.h"
#include "app_state.h"
#include "failure_type.h"
#include "failures.h"
#include "login_keys.h"
#include "offline_cache.h"
#include "preferences.h"
#include "remembered_login_service.h"
#include "subscription_snapshot_state.h"

OfflineMode::OfflineMode(const SignInTools &tools, SignInCourse &course, Readiness readiness)
    : m_tools(tools), m_state(tools.state), m_course(course), m_readiness(std::move(readiness)) {}

// What is written is the present state, so that a slow answer never brings back an older one.
QCoro::Task<> OfflineMode::writeCache() {
  SignedInSession session = *m_state.sessionProvider.read();
  session.subscription = m_state.accountSubscriptionProvider.read().value_or(session.subscription);
  return m_tools.offline.write(session, m_state.ruleAccountKeyProvider.read().value_or(QString()),
                               m_tools.surroundings.knownNodes());
}

QCoro::Task<> OfflineMode::keep() {
  const auto session = m_state.sessionProvider.read();
  if (!session || isOfflineSession(*session) || m_course.isLoggingOut) co_return;
  const auto kept = co_await whileWanted(m_exists, outcomeOf(writeCache()));
  if (kept.failure)
    appLog("cache XBoard nodes failed: " + failureText(kept.failure), LogLevel::warning);
  else if (m_state.sessionProvider.read())
    m_tools.offline.availableProvider.set(true);
}

QCoro::Task<std::optional<OfflineCache>> OfflineMode::usableCache() {
  const auto cache = m_tools.offline.readUsable();
  if (!cache) co_return std::nullopt;
  const auto fits = co_await whileWanted(m_exists, outcomeOf(m_tools.surroundings.isCurrentProfileOf(cache->rulesKey)));
  co_return fits.value == true ? cache : std::nullopt;
}

QCoro::Task<bool> OfflineMode::resume(Wanted wanted) {
  const auto cache = co_await whileWanted(wanted, usableCache());
  m_tools.offline.availableProvider.set(cache.has_value());
  if (!m_tools.preferences.readOr(preference::offlineMode, false)) co_return false;
  if (cache)
    begin(*cache);
  else
    co_await forget();
  co_return cache.has_value();
}

// Until somebody signs in or out, or the backend tells more of the account after all.
Wanted OfflineMode::untilAccountChanges() const {
  return [this, exists = Wanted(m_exists), present = m_course.present(), session = m_state.sessionProvider.read()] {
    return exists() && present() && !m_course.isLoggingOut && session == m_state.sessionProvider.read();
  };
}

QCoro::Task<> OfflineMode::enter() {
  const Wanted unchanged = untilAccountChanges();
  throwIfUnwanted(unchanged);
  const auto session = m_state.sessionProvider.read();
  const bool isOnline = session && !isOfflineSession(*session);
  if (isOnline) co_await whileWanted(unchanged, writeCache());
  const auto cache = co_await whileWanted(unchanged, usableCache());
  if (!cache) {
    const bool isPlanOver = m_tools.offline.isPlanOver();
    const QString reason = isPlanOver ? qtTrId("subscriptionPlanExpired") : qtTrId("offlineCacheUnavailable");
    throw std::runtime_error(reason.toStdString());
  }

  const auto chosen =
      co_await whileWanted(m_exists, outcomeOf(m_tools.preferences.write(preference::offlineMode, true)));
  if (!unchanged() && !m_state.offlineModeProvider.read()) co_await whileWanted(m_exists, forget());
  throwIfUnwanted(unchanged);
  chosen.get();
  m_former = isOnline ? std::optional(savedSessionOf(*session)) : std::nullopt;
  begin(*cache);
}

void OfflineMode::begin(const OfflineCache &cache) {
  m_course.begin();
  m_state.loadingProvider(LoadingTag::subscriptionProfile).stop();
  show(offlineSessionFromCache(cache), cache.rulesKey, cache.nodes);
  m_tools.offline.availableProvider.set(true);
  m_tools.surroundings.beginLoginRouting(true);
  detach(route());
}

void OfflineMode::show(const SignedInSession &session, const QString &rulesKey, const QList<ServerNode> &nodes) {
  changeTogether([&] {
    m_tools.app.publishSession(session, {.rulesKey = rulesKey});
    m_tools.app.setOfflineMode(true);
    m_tools.surroundings.useKeptNodes(nodes);
  });
}

// With the profile that is there.
QCoro::Task<> OfflineMode::route() {
  const Wanted present = m_course.present();
  co_await whileWanted(present, m_readiness());
  const auto applied = co_await whileWanted(present, outcomeOf(m_tools.surroundings.applyProfile()));
  if (applied.failure) diagEvent("auth.offline.apply_failed", {{"error_type", failureType(applied.failure)}});
  co_await m_tools.surroundings.finishLoginRouting(applied.failure ? std::nullopt
                                                                   : m_state.currentProfileProvider.read());
}

QCoro::Task<> OfflineMode::leave() {
  const Wanted unchanged = untilAccountChanges();
  throwIfUnwanted(unchanged);
  const SavedLoginSnapshot saved = co_await whileWanted(unchanged, m_tools.remembered.load());
  const auto refuse = [](const QString &text) {
    throw XboardAuthException(XboardAuthFailure::authenticationRejected, text);
  };
  const std::optional<SavedSession> known = saved.session ? saved.session : m_former;
  if (!known) refuse(qtTrId("loginWanted"));
  const auto restored = co_await whileWanted(unchanged, outcomeOf(restoreSession(m_tools, *known, unchanged)));
  if (isRejection(restored.failure)) refuse(qtTrId("loginSessionExpired"));
  const SignedInSession session = restored.get();

  // Offline mode lasts until the account's profile is there: what is in use until then goes on.
  const auto former = m_state.sessionProvider.read();
  const QString rulesKey = m_state.ruleAccountKeyProvider.read().value_or(QString());
  const auto nodes = m_tools.surroundings.knownNodes().value_or(QList<ServerNode>());
  const Wanted wanted = m_course.begin();
  m_tools.app.publishSession(session, {.loginName = saved.prefill.email});
  const auto profile = co_await whileWanted(wanted, outcomeOf(syncBeforeReturn(wanted)));
  if (profile.failure) show(*former, rulesKey, nodes);
  const auto current = profile.get();

  m_tools.app.setOfflineMode(false);
  m_tools.snapshots.seed(session.subscription);
  m_tools.surroundings.beginLoginRouting(true);
  detach(m_tools.surroundings.finishLoginRouting(current));
}

QCoro::Task<std::optional<Profile>> OfflineMode::syncBeforeReturn(Wanted wanted) {
  const auto profile = co_await whileWanted(wanted, m_tools.surroundings.syncSubscriptionProfile(true));
  co_await whileWanted(wanted, m_tools.preferences.remove(preference::offlineMode));
  co_return profile;
}

QCoro::Task<> OfflineMode::forget() {
  const auto forgotten = co_await outcomeOf(m_tools.preferences.remove(preference::offlineMode));
  if (forgotten.failure)
    diagEvent("auth.offline_preference.clear_failed", {{"error_type", failureType(forgotten.failure)}});
}
