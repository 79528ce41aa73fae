#include "login_page_controller.h"

#include "api_failure_text.h"
#include "failures.h"
#include "login_checks.h"
#include "toast_host.h"

// Automatic login needs a remembered one.
static LoginChoices consistent(LoginChoices choices) {
  choices.rememberMe |= choices.autoLogin;
  return choices;
}

LoginPageController::LoginPageController(const Provider<LoginForm> &form, LoginActions actions, ToastHost &toasts)
    : m_form(form), m_actions(std::move(actions)), m_toasts(toasts) {
  form.listen(this, [this](const LoginForm &previous, const LoginForm &next) { follow(previous, next); });
}

void LoginPageController::setShown(bool shown) {
  if (shown == m_shown) return;
  m_shown = shown;
  m_visits.begin();
  m_page = {};
  if (shown) prefill(m_form.read());
  emit changed();
}

// What the user has typed stays unless there are other credentials to begin with.
void LoginPageController::follow(const LoginForm &previous, const LoginForm &next) {
  if (!m_shown) return;
  const bool isTyped = m_page.email != previous.prefill.email || m_page.password != previous.prefill.password;
  const bool isForgotten = next.prefill == LoginPrefill();
  if (isForgotten && m_page.password == previous.prefill.password) m_page.password.clear();
  if (next.prefill != previous.prefill && !(isForgotten && isTyped))
    prefill(next);
  else if (next.choices != previous.choices)
    m_page.choices = consistent(next.choices);
  emit changed();
}

void LoginPageController::prefill(const LoginForm &form) {
  m_page.choices = consistent(form.choices);
  m_page.sessionDiscarded = false;
  beginWith(form.prefill);
  emit prefilled();
}

void LoginPageController::fill(const LoginPrefill &login) {
  m_page.sessionDiscarded = true;  // it may be of the same account, which has a new password
  m_page.refused = false;
  m_page.failure.reset();
  beginWith(login);
  emit changed();
  // Later, when the page above the login page has given the keyboard back.
  QMetaObject::invokeMethod(this, &LoginPageController::prefilled, Qt::QueuedConnection);
}

void LoginPageController::beginWith(const LoginPrefill &login) {
  m_page.email = login.email;
  m_page.password = login.password;
  m_page.prefill = login;
}

void LoginPageController::setEmail(const QString &email) {
  if (email == m_page.email) return;
  m_page.email = email;
  handleEdit();
}

void LoginPageController::setPassword(const QString &password) {
  if (password == m_page.password) return;
  m_page.password = password;
  handleEdit();
}

// A password that was filled in belongs to its e-mail alone.
void LoginPageController::handleEdit() {
  takeOver();
  QString &filledIn = m_page.prefill.password;
  const bool untouched = !filledIn.isEmpty() && m_page.password == filledIn;
  if (untouched && !isSameAccount(m_page.email, m_page.prefill.email)) m_page.password.clear();
  if (m_page.password != filledIn) filledIn.clear();
  m_page.refused = false;
  emit changed();
}

void LoginPageController::setRememberMe(bool rememberMe) {
  if (loggingIn() || rememberMe == m_page.choices.rememberMe) return;
  m_page.choices.rememberMe = rememberMe;
  if (!rememberMe) {
    m_page.choices.autoLogin = false;
    m_page.sessionDiscarded = true;
  }
  emit changed();
  if (!rememberMe) m_actions.forgetRememberedLogin();
}

void LoginPageController::setAutoLogin(bool autoLogin) {
  if (loggingIn() || autoLogin == m_page.choices.autoLogin) return;
  m_page.choices.autoLogin = autoLogin;
  m_page.choices = consistent(m_page.choices);
  emit changed();
  if (!autoLogin) m_actions.disableAutomaticLogin();
}

bool LoginPageController::isRememberedSessionInEffect() const {
  return m_page.choices.rememberMe && !m_page.sessionDiscarded && m_page.password.isEmpty() &&
         isSameAccount(m_form.read().sessionEmail, m_page.email);
}

QString LoginPageController::emailFault() const { return faultOfEmail(m_page.email, "enterEmail"); }

QString LoginPageController::passwordFault() const {
  return m_page.password.isEmpty() && !isRememberedSessionInEffect() ? "enterPassword" : QString();
}

QString LoginPageController::networkFailure() const {
  return m_page.failure ? describeApiFailure(*m_page.failure) : QString();
}

void LoginPageController::submit() {
  if (isIdle() && emailFault().isEmpty() && passwordFault().isEmpty()) detach(logIn());
}

QCoro::Task<> LoginPageController::logIn() {
  const Wanted wanted = m_visits.begin();
  const bool remembered = isRememberedSessionInEffect();
  const QString email = m_page.email.trimmed();
  m_page.loggingIn = true;
  m_page.refused = false;
  m_page.failure.reset();
  m_toasts.withdraw(m_page.message);
  emit changed();

  const auto ended =
      co_await whileWanted(wanted, outcomeOf(remembered ? m_actions.rememberedLogin(email, m_page.choices)
                                                        : m_actions.login(email, m_page.password, m_page.choices)));
  m_page.loggingIn = false;
  if (ended.failure) showFailure(ended.failure, remembered);
  emit changed();
}

void LoginPageController::continueWithLocalCache() {
  if (!m_page.loggingIn && !m_page.enteringOffline && offlineAvailable()) detach(enterOfflineMode());
}

QCoro::Task<> LoginPageController::enterOfflineMode() {
  const Wanted wanted = m_visits.begin();
  m_page.enteringOffline = true;
  emit changed();
  co_await whileWanted(wanted, outcomeOf(m_actions.enterOfflineMode()));
  m_page.enteringOffline = false;
  emit changed();
}

void LoginPageController::tell(const QString &message) {
  m_page.message = message;
  m_toasts.showNow(message);
}

void LoginPageController::showFailure(const std::exception_ptr &failure, bool remembered) {
  try {
    std::rethrow_exception(failure);
  } catch (const XboardAuthException &refusal) {
    const std::optional<NetworkFailure> &network = refusal.request.networkFailure;
    if (refusal.kind == XboardAuthFailure::authenticationRejected)
      showRejection(refusal, remembered);
    else if (network || refusal.kind == XboardAuthFailure::noAvailableHost)
      m_page.failure = network.value_or(NetworkFailure{.stage = "login"});
    else
      tell(refusal.userMessage);
  } catch (const SupersededRequest &) {
  } catch (...) {
    tell(qtTrId("loginFailed"));
  }
}

void LoginPageController::showRejection(const XboardAuthException &refusal, bool remembered) {
  if (remembered) {
    m_page.sessionDiscarded = true;
    m_page.choices.autoLogin = false;
  }
  // Those may be for another reason, such as a closed account.
  const bool isOfPassword = refusal.request.httpStatus != 400 && refusal.request.httpStatus != 403;
  m_page.refused = !remembered && isOfPassword;
  tell(remembered ? qtTrId("loginSessionExpired") : refusal.userMessage);
  emit changed();  // the field takes text again before it is marked
  emit passwordWanted();
}
