#include "app_log.h"
#include "auth_session_controller.h"
#include "event_references.h"
#include "failure_type.h"
#include "failures.h"
#include "login_requests.h"
#include "remembered_login_service.h"

static SavedSession savedSessionOf(const SignedInSession &session) {
  return {.endpoint = session.endpoint,
          .token = session.token,
          .authData = session.authData,
          .isAdmin = session.isAdmin,
          .secure = session.secure};
}

QCoro::Task<> AuthSessionController::login(QString email, QString password, LoginChoices choices) {
  const Wanted wanted = beginChange();
  return signIn("auth.login", {email, password}, choices, m_tools.requests.login(email, password, wanted));
}

QCoro::Task<> AuthSessionController::rememberedLogin(QString email, LoginChoices choices) {
  return signIn("auth.remembered_login", {email}, choices, restoreSessionOf(email, beginChange()));
}

QCoro::Task<> AuthSessionController::signIn(QString event, LoginPrefill login, LoginChoices choices,
                                            QCoro::Task<SignedInSession> request) {
  const Json account{{"account_ref", shortDigestRef(login.email)}};
  diagEvent(event + ".started", account);
  const auto session = co_await whileWanted(m_present, outcomeOf(std::move(request)));
  if (session.failure) {
    Json fields = account;
    fields.update({{"error_type", failureType(session.failure)}, {"error", failureText(session.failure)}});
    if (const auto network = networkFailureOf(session.failure)) fields.update(toLogFields(*network));
    diagEvent(event + ".failed", fields);
  }
  enter(session.get(), login.email);
  detach(keepLogin(login, choices, savedSessionOf(*session.value)));
  diagEvent(event + ".succeeded",
            {{"account_ref", shortDigestRef(login.email)}, {"secure_subscription", session.value->secure}});
}

QCoro::Task<SignedInSession> AuthSessionController::restoreSessionOf(QString email, Wanted wanted) {
  const SavedLoginSnapshot saved = co_await whileWanted(wanted, m_tools.remembered.load());
  if (!saved.hasSessionFor(email))
    throw XboardAuthException(XboardAuthFailure::authenticationRejected, qtTrId("loginSessionExpired"));
  co_return co_await restoreSession(*saved.session, wanted);
}

// One that the backend refuses is of no more use.
QCoro::Task<SignedInSession> AuthSessionController::restoreSession(SavedSession saved, Wanted wanted) {
  const auto session = co_await whileWanted(wanted, outcomeOf(m_tools.requests.restoreSession(saved, wanted)));
  if (isRejection(session.failure)) co_await whileWanted(wanted, m_tools.remembered.invalidateSession());
  co_return session.get();
}

bool isRejection(const std::exception_ptr &failure) {
  if (!failure) return false;
  try {
    std::rethrow_exception(failure);
  } catch (const XboardAuthException &account) {
    return account.kind == XboardAuthFailure::authenticationRejected;
  } catch (...) {
    return false;
  }
}

QCoro::Task<> AuthSessionController::keepLogin(LoginPrefill login, LoginChoices choices, SavedSession session) {
  const bool isKept = co_await whileWanted(m_present, m_tools.remembered.save(login, choices, session));
  if (!isKept) diagEvent("auth.credentials.save.degraded");
}

void AuthSessionController::forgetRememberedLogin() { detach(tellUnlessDone(m_tools.remembered.forget())); }

void AuthSessionController::disableAutomaticLogin() { detach(tellUnlessDone(m_tools.remembered.disableAutoLogin())); }

QCoro::Task<> AuthSessionController::tellUnlessDone(QCoro::Task<bool> change) {
  const bool isDone = co_await whileWanted(m_exists, std::move(change));
  if (!isDone) emit noticeWanted(qtTrId("rememberedLoginClearFailed"));
}
