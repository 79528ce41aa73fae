#include <QCoroTimer>

#include "app_controller.h"
#include "app_log.h"
#include "app_state.h"
#include "auth_session_controller.h"
#include "event_references.h"
#include "failure_as.h"
#include "failure_type.h"
#include "failures.h"
#include "login_keys.h"
#include "login_requests.h"
#include "offline_cache.h"
#include "preferences.h"
#include "remembered_login_service.h"
#include "subscription_access.h"
#include "subscription_snapshot_state.h"

using namespace std::chrono_literals;

QCoro::Task<> AuthSessionController::login(QString email, QString password, LoginChoices choices) {
  const Wanted wanted = m_course.begin();
  return signIn("auth.login", {email, password}, choices, m_tools.requests.login(email, password, wanted));
}

QCoro::Task<> AuthSessionController::rememberedLogin(QString email, LoginChoices choices) {
  return signIn("auth.remembered_login", {email}, choices, restoreSessionOf(email, m_course.begin()));
}

QCoro::Task<> AuthSessionController::signIn(QString event, LoginPrefill login, LoginChoices choices,
                                            QCoro::Task<SignedInSession> request) {
  const Json account{{"account_ref", shortDigestRef(login.email)}};
  diagEvent(event + ".started", account);
  const auto session = co_await whileWanted(m_course.present(), outcomeOf(std::move(request)));
  if (session.failure) {
    Json fields = account;
    fields.update(failureFields(session.failure));
    if (const auto network = networkFailureOf(session.failure)) fields.update(toLogFields(*network));
    diagEvent(event + ".failed", fields);
  }
  enter(session.get(), login.email);
  detach(keepLogin(login, choices, savedSessionOf(*session.value)));
  diagEvent(event + ".succeeded",
            {{"account_ref", shortDigestRef(login.email)},
             {"secure_subscription", session.value->secure},
             {"node_count", m_tools.surroundings.knownNodes().value_or(QList<ServerNode>()).size()}});
}

QCoro::Task<SignedInSession> AuthSessionController::restoreSessionOf(QString email, Wanted wanted) {
  const SavedLoginSnapshot saved = co_await whileWanted(wanted, m_tools.remembered.load());
  if (!saved.hasSessionFor(email))
    throw XboardAuthException(XboardAuthFailure::authenticationRejected, qtTrId("loginSessionExpired"));
  co_return co_await restoreSession(m_tools, *saved.session, wanted);
}

void AuthSessionController::enter(const SignedInSession &session, const QString &email) {
  m_course.begin();
  m_tools.app.setOfflineMode(false);
  detach(m_offline.forget());  // or the next start would be offline without anybody's wish
  m_tools.app.publishSession(session, {.loginName = email});
  m_tools.snapshots.seed(session.subscription);
  m_tools.surroundings.beginLoginRouting(true);
  detach(syncProfile());
  detach(loadNodes());
  stageProvider.set(SignInStage::home);
  emit announcementCheckWanted();
}

// Whatever becomes of the nodes: the backend has just confirmed the account.
QCoro::Task<bool> AuthSessionController::reloadNodes() {
  const auto loaded = co_await whileWanted(m_exists, outcomeOf(m_tools.surroundings.loadNodes()));
  co_await whileWanted(m_exists, m_offline.keep());
  co_return loaded.value == true;
}

QCoro::Task<> AuthSessionController::loadNodes() { co_await reloadNodes(); }

// The user is in already, but without a profile he can't connect. So it is tried again until there is one.
QCoro::Task<> AuthSessionController::syncProfile() {
  const Wanted present = m_course.present();
  const auto sync = [this] { return syncProfileOnce(); };
  auto synced = co_await whileWanted(present, outcomeOf(m_profileSync.run(sync, present)));
  if (synced.failure) tellOfFailedSync(synced.failure);
  for (auto pause = 10s; synced.failure; pause = std::min(2 * pause, 300s)) {
    co_await whileWanted(present, QCoro::sleepFor(pause));
    if (m_state.currentProfileProvider.read() || m_state.offlineModeProvider.read()) co_return;
    synced = co_await whileWanted(present, outcomeOf(m_profileSync.run(sync, present)));
  }
}

static bool isPlanOver(const AccountSubscription &subscription) {
  const SubscriptionAccess access = evaluateSubscriptionAccess(subscription, QDateTime::currentSecsSinceEpoch());
  return access == SubscriptionAccess::expired || access == SubscriptionAccess::notPurchased;
}

QCoro::Task<bool> AuthSessionController::findProfile() {
  const auto hasProfile = [this] { return m_state.currentProfileProvider.read().has_value(); };
  const bool isOffline = m_state.offlineModeProvider.read();
  if (hasProfile() && (isOffline || !m_tools.surroundings.isCurrentProfileOfPlan())) co_return true;
  if (isOffline) {
    emit noticeWanted(qtTrId("nullProfileDesc"));
    co_return false;
  }
  const Wanted present = m_course.present();
  const auto session = m_state.sessionProvider.read();
  // He may have paid since the backend was last asked.
  if (session && isPlanOver(session->subscription)) {
    const auto refreshed = co_await whileWanted(present, outcomeOf(refreshAccount(false)));
    const bool isOver = isPlanOver(m_state.sessionProvider.read()->subscription);
    if (refreshed.value == true) co_return !isOver;
    if (isOver && !hasProfile()) {
      emit noticeWanted(qtTrId("subscriptionImportFailed"));
      co_return false;
    }
  }
  if (hasProfile()) co_return true;
  const auto sync = [this] { return syncProfileOnce(); };
  const bool joins = m_profileSync.isRunning();
  auto synced = co_await whileWanted(present, outcomeOf(m_profileSync.run(sync, present)));
  // That may have told why there is none before he pressed.
  if (joins && !synced.failure && !hasProfile())
    synced = co_await whileWanted(present, outcomeOf(m_profileSync.run(sync, present)));
  if (synced.failure) tellOfFailedSync(synced.failure);
  co_return hasProfile();
}

QCoro::Task<> AuthSessionController::syncProfileOnce() {
  const Wanted present = m_course.present();
  LoadingMark &loading = m_state.loadingProvider(LoadingTag::subscriptionProfile);
  loading.start();
  const auto profile = co_await whileWanted(present, outcomeOf(m_tools.surroundings.syncSubscriptionProfile(false)));
  const auto routed = co_await whileWanted(
      present, outcomeOf(m_tools.surroundings.finishLoginRouting(profile.value.value_or(std::nullopt))));
  loading.stop();
  routed.get();
  profile.get();
}

void AuthSessionController::tellOfFailedSync(const std::exception_ptr &failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const XboardAuthException &account) {
    diagEvent("auth.profile_sync.degraded", {{"failure", account.code()}});
    emit noticeWanted(account.userMessage);
  } catch (const std::exception &other) {
    diagEvent("auth.post_login.sync.failed", {{"error_type", failureType(other)}, {"error", other.what()}});
  } catch (const SupersededRequest &) {
    // A refresh of the account does the same.
  }
}

QCoro::Task<> AuthSessionController::keepLogin(LoginPrefill login, LoginChoices choices, SavedSession session) {
  const bool isKept = co_await whileWanted(m_course.present(), m_tools.remembered.save(login, choices, session));
  if (!isKept) diagEvent("auth.credentials.save.degraded");
}

void AuthSessionController::rememberPassword(const QString &password) {
  const bool isRemembered = !m_tools.remembered.snapshotProvider.read().prefill.password.isEmpty();
  if (isRemembered) detach(m_tools.remembered.changePassword(password));
}

void AuthSessionController::forgetRememberedLogin() {
  detach(tellOfFailure(m_tools.offline.remove()));
  detach(tellUnlessDone(m_tools.remembered.forget()));
}

void AuthSessionController::disableAutomaticLogin() { detach(tellUnlessDone(m_tools.remembered.disableAutoLogin())); }

QCoro::Task<> AuthSessionController::tellUnlessDone(QCoro::Task<bool> change) {
  const bool isDone = co_await whileWanted(m_exists, std::move(change));
  if (!isDone) emit noticeWanted(qtTrId("rememberedLoginClearFailed"));
}
