#include "solva_customer_login.h"

#include <QRegularExpression>

#include "failure_as.h"
#include "solva_fields.h"
#include "solva_sms_api.h"
#include "typed_text.h"

// Empty for one of the wrong form.
static QString merchantEmail(const QString &typed) {
  try {
    return normalizeMerchantEmail(typed);
  } catch (const FormatError &) {
    return {};
  }
}

SolvaCustomerLogin::SolvaCustomerLogin(QString owner, SolvaCustomerSessionStore &sessions, SolvaSmsApi &api)
    : m_owner(std::move(owner)), m_sessions(sessions), m_api(api) {
  m_end.setSingleShot(true);
  m_end.setTimerType(Qt::PreciseTimer);  // others end early, and he would still be signed in
  m_end.callOnTimeout(this, &SolvaCustomerLogin::changed);
}

QCoro::Task<> SolvaCustomerLogin::load() {
  const auto stored = co_await whileWanted(m_exists, outcomeOf(m_sessions.load(m_owner)));
  if (m_isLoaded) co_return;
  m_isLoaded = true;
  if (stored.value && *stored.value) enter(**stored.value);
  emit changed();
  stored.get();
}

void SolvaCustomerLogin::enter(const SolvaCustomerSession &session) {
  m_session = session;
  m_email = session.email;
  m_end.start(std::chrono::milliseconds(QDateTime::currentDateTimeUtc().msecsTo(session.expiresAt) + 1));
}

QString SolvaCustomerLogin::emailError() const {
  return merchantEmail(m_email).isEmpty() ? qtTrId("solvaInvalidEmail") : QString();
}

QString SolvaCustomerLogin::codeError() const {
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[0-9]{6}"));
  if (!form.match(withoutBlanks(m_code)).hasMatch()) return qtTrId("enterVerificationCode");
  return m_code == m_refusedCode ? qtTrId("verificationCodeRefused") : QString();
}

bool SolvaCustomerLogin::isCodeSent() const {
  return !m_challenge.isEmpty() && merchantEmail(m_email) == m_challengeEmail;
}

void SolvaCustomerLogin::sendCode() {
  if (!m_sending && !m_verifying && !m_untilNextCode && emailError().isEmpty()) detach(requestCode());
}

QCoro::Task<> SolvaCustomerLogin::requestCode() {
  const QString email = merchantEmail(m_email);
  m_hasFailed = false;
  const auto sent = co_await m_sending.during(m_exists, m_api.sendCode(email));
  m_hasFailed = !sent.value;
  if (sent.value) {
    m_challenge = sent.value->challenge;
    m_challengeEmail = email;
    m_untilNextCode.start(int(sent.value->retryAfter.count()));
  }
  emit changed();
}

void SolvaCustomerLogin::verify() {
  if (!m_sending && !m_verifying && isCodeSent() && codeError().isEmpty()) detach(verifyCode());
}

QCoro::Task<> SolvaCustomerLogin::verifyCode() {
  const QString code = m_code;
  m_hasFailed = false;
  const auto verified =
      co_await m_verifying.during(m_exists, m_api.verifyCode(m_challengeEmail, m_challenge, withoutBlanks(code)));
  if (!verified.value) {
    const auto *refusal = failureAs<SolvaStoreException>(verified.failure);
    const bool isRefused = refusal && refusal->kind == SolvaStoreFailure::api;
    if (isRefused) m_refusedCode = code;
    m_hasFailed = !isRefused;
    emit changed();
    if (isRefused) emit codeRefused();
    co_return;
  }
  enter(*verified.value);
  m_challenge.clear();
  m_code.clear();
  emit changed();
  emit signedIn();
  co_await m_sessions.save(m_owner, *verified.value);
}

void SolvaCustomerLogin::signOut() {
  if (!session()) return;
  detach(forget(*std::exchange(m_session, {})));
  m_email.clear();
  emit changed();
}

// The store is told even if he leaves meanwhile. If it can't be, the login soon ends by itself.
QCoro::Task<> SolvaCustomerLogin::forget(SolvaCustomerSession session) {
  const auto told = outcomeOf(m_api.logOut(session));
  const auto cleared = co_await whileWanted(m_exists, outcomeOf(m_sessions.clear(m_owner)));
  m_hasFailed = !cleared.value;
  emit changed();
}
