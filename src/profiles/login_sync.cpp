#include "app_log.h"
#include "app_state.h"
#include "failure_as.h"
#include "failure_type.h"
#include "failures.h"
#include "gateway_errors.h"
#include "preference_failure.h"
#include "profiles_action_controller.h"
#include "proxy_groups.h"
#include "request_failure.h"
#include "secure_profile.h"
#include "subscription_access.h"
#include "time_limit.h"

using namespace std::chrono_literals;

// How the subscription of the account that is signed in becomes the current profile.

constexpr auto syncTime = 120s;
constexpr qint64 freshTime = 30;  // seconds in which a profile isn't fetched again

QCoro::Task<std::optional<Profile>> ProfilesActionController::syncSubscriptionProfile(LoginSyncOptions options) {
  const Session session = m_state.sessionProvider.read();
  const auto isAllowed = [=, this] { return options.direct || !m_state.offlineModeProvider.read(); };
  if (!session || !isAllowed()) co_return std::nullopt;
  const Wanted current = [=, this, exists = Wanted(m_exists)] {
    return exists() && session == m_state.sessionProvider.read() && isAllowed() && !m_tools.signIn.isSigningOut();
  };
  const auto sync = [=, this](Wanted wanted) { return syncWithPlan(session, options.force, wanted); };
  co_return co_await m_sync.run(sync, current, options.force);
}

QStringList ProfilesActionController::accountSources() const {
  QStringList sources = m_syncedSources;
  sources.append(m_tools.managedUrl.read());
  const Session session = m_state.sessionProvider.read();
  if (session && session->subscription.subscribeUrl)
    sources.append(session->subscription.subscribeUrl->toString(QUrl::FullyEncoded));
  sources.removeAll(QString());
  sources.removeDuplicates();
  return sources;
}

void ProfilesActionController::tellSkipped(const QString &reason) const {
  diagEvent("subscription.profile.sync.skipped",
            {{"reason", reason}, {"session_revision", m_state.sessionGenerationProvider.read()}});
}

QCoro::Task<std::optional<Profile>> ProfilesActionController::syncWithPlan(Session session, bool force, Wanted wanted) {
  const SubscriptionAccess access = evaluateSubscriptionAccess(session->subscription, now().toSecsSinceEpoch());
  diagEvent("subscription.access.evaluated",
            {{"access", access}, {"session_revision", m_state.sessionGenerationProvider.read()}});
  const bool isExpired = access == SubscriptionAccess::expired;
  if (isExpired || access == SubscriptionAccess::notPurchased) {
    tellSkipped(nameOf(access));
    const std::optional<QString> account = m_state.ruleAccountKeyProvider.read();
    const bool hasPaid = account && account == m_state.awaitingPlanProvider.read();
    m_tools.showToast(hasPaid     ? qtTrId("paymentSuccessfulHint")
                      : isExpired ? qtTrId("subscriptionPlanExpired")
                                  : qtTrId("subscriptionNotPurchased"));
    co_await whileWanted(wanted, removeProfilesOfOthers(account, wanted));
    co_return std::nullopt;
  }

  StillWanted work;  // ends with its time
  const Wanted inTime = [=, mine = Wanted(work.begin())] { return mine() && wanted(); };
  try {
    co_return co_await withTimeLimit(syncAccount(session, force, inTime), syncTime,
                                     "subscription_profile_sync_timeout");
  } catch (const TimedOut &timeOut) {
    diagEvent("subscription.profile.sync.timed_out",
              {{"timeout_ms", timeOut.limit.count()}, {"error", timeOut.what()}});
    throw XboardAuthException(
        XboardAuthFailure::subscriptionUnavailable, qtTrId("subscriptionImportFailed"),
        {.endpoint = session->endpoint, .networkFailure = networkFailureOf(std::current_exception())});
  }
}

// What the user is told.
static XboardAuthException accountFailure(const std::exception_ptr &failure, const QUrl &endpoint) {
  using Kind = ApiNetworkFailure;
  const FailedRequest request{.endpoint = endpoint, .networkFailure = networkFailureOf(failure)};
  if (failureAs<CoreStartException>(failure))
    return {XboardAuthFailure::coreUnavailable, qtTrId("networkDiagnosticCoreNotRunning"), request};
  if (const auto *storage = failureAs<PreferenceStorageException>(failure))
    return {XboardAuthFailure::subscriptionUnavailable, storage->what(), request};
  const auto *gateway = failureAs<SubscriptionV2Exception>(failure);
  if (gateway && gateway->code() == "request_expired")  // the computer's clock is wrong
    return {XboardAuthFailure::subscriptionUnavailable, gatewayErrorToUserError(*gateway, endpoint).userMessage,
            request};
  static const QList<Kind> unreachable{
      Kind::dns,    Kind::timeout, Kind::tls, Kind::connectionRefused, Kind::connectionReset, Kind::permissionDenied,
      Kind::network};
  const bool isUnreachable = request.networkFailure && unreachable.contains(request.networkFailure->kind);
  return {XboardAuthFailure::subscriptionUnavailable,
          isUnreachable ? qtTrId("subscriptionImportFailed") : qtTrId("subscriptionProfileUnavailable"), request};
}

static void tellFailure(const std::exception_ptr &failure, bool isSecure) {
  Json fields = failureFields(failure);
  fields["secure_subscription"] = isSecure;
  if (const auto network = networkFailureOf(failure)) fields.update(toLogFields(*network));
  diagEvent("subscription.profile.sync.failed", fields);
  appLog("sync XBoard subscription profile failed: " + failureText(failure), LogLevel::warning);
}

QCoro::Task<std::optional<Profile>> ProfilesActionController::syncAccount(Session session, bool force, Wanted wanted) {
  const char *stage = "application_readiness";
  std::exception_ptr failure;
  try {
    const std::optional<QString> accountKey = m_state.ruleAccountKeyProvider.read();
    co_await whileWanted(wanted, removeProfilesOfOthers(accountKey, wanted));
    const ApplicationReadiness readiness = co_await whileWanted(wanted, m_tools.signIn.readiness());
    m_deferredGeneration.reset();
    if (readiness == ApplicationReadiness::timedOut) m_deferredGeneration = m_state.sessionGenerationProvider.read();
    if (readiness != ApplicationReadiness::ready) {
      tellSkipped("application_" + nameOf(readiness));
      co_return std::nullopt;
    }
    stage = "profile_mutation";
    diagEvent("subscription.profile.sync.started", {{"secure_subscription", session->secure}});
    const QString plan = session->subscription.plan.value_or(AccountPlan()).name.value_or(QString());
    co_return co_await syncSource(session, force,
                                  {.stillWanted = wanted,
                                   .accountKey = accountKey,
                                   .previousUrl = m_tools.managedUrl.read(),
                                   .label = firstNonBlankText({plan, qtTrId("brandName")})});
  } catch (const SupersededRequest &) {
  } catch (const CoreStartException &start) {
    if (start.code() != "core_preparation_superseded") failure = std::current_exception();
  } catch (const std::exception &) {
    failure = std::current_exception();
  }
  if (failure && wanted()) {
    tellFailure(failure, session->secure);
    throw accountFailure(failure, session->endpoint);
  }
  diagEvent("subscription.profile.sync.discarded", {{"stage", stage}});
  throwIfUnwanted(wanted);
  co_return std::nullopt;
}

QCoro::Task<Profile> ProfilesActionController::syncSource(Session session, bool force, ProfileSyncOptions options) {
  const Wanted wanted = options.stillWanted;
  if (const auto fresh = force ? std::nullopt : freshProfile(*session))
    co_return co_await syncKeptProfile(fresh->url, options);

  const auto secure =
      co_await whileWanted(wanted, m_tools.secure.fetchSecureProfile({.accountEndpoint = session->endpoint,
                                                                      .accountToken = session->token,
                                                                      .allowTokenRegistration = !session->secure,
                                                                      .stillWanted = wanted,
                                                                      .forceRefresh = force}));
  if (!secure && session->secure) throw SubscriptionV2Exception("secure_profile_unavailable");
  const QString url = secure ? secure->sourceId : co_await whileWanted(wanted, beginV1Download(m_tools.api, session));
  if (!m_syncedSources.contains(url)) m_syncedSources.append(url);
  const Profile profile =
      co_await whileWanted(wanted, secure ? syncSecureSourceProfile(*secure, options) : syncUrlProfile(url, options));
  co_await whileWanted(wanted, m_tools.managedUrl.write(url, wanted));
  Json outcome{{"protocol", secure ? "v2" : "v1"}};
  if (secure) outcome["content_bytes"] = secure->content.size();
  diagEvent("subscription.profile.sync.succeeded", outcome);
  co_return profile;
}

// The account's profile, if it was fetched a moment ago. One of another account isn't the current profile any more.
std::optional<Profile> ProfilesActionController::freshProfile(const SignedInSession &session) const {
  const std::optional<Profile> profile = m_state.currentProfileProvider.read();
  if (!profile || !profile->lastUpdateDate) return {};
  const qint64 age = profile->lastUpdateDate->secsTo(now());
  const bool isFresh = age >= 0 && age < freshTime &&
                       isAccountProfile(profile->url, session, m_tools.managedUrl.read()) &&
                       QFile::exists(m_tools.paths.profileConfigPath(profile->id));
  return isFresh ? profile : std::nullopt;
}

bool ProfilesActionController::isSyncDeferred() const {
  return m_deferredGeneration == m_state.sessionGenerationProvider.read();
}
