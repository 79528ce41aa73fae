#include "registration_page_controller.h"

#include <QRegularExpression>

#include "api_failure_text.h"
#include "login_checks.h"
#include "toast_host.h"

RegistrationPageController::RegistrationPageController(const RegistrationConfig &config, Register registerAccount,
                                                       VerificationCode::Send sendCode, Wanted isPageOpen,
                                                       ToastHost &toasts)
    : m_config(config),
      m_register(std::move(registerAccount)),
      m_isPageOpen(isPageOpen),
      m_toasts(toasts),
      m_verification(std::move(sendCode), isPageOpen, toasts, config.emailVerify),
      m_suffix(displaySuffixes().value(0)) {}

QStringList RegistrationPageController::displaySuffixes() const {
  QStringList suffixes;
  for (const QString &domain : m_config.emailSuffixes) suffixes.append(u'@' + domain);
  return suffixes;
}

void RegistrationPageController::setAccount(const QString &account) {
  m_account = account;
  const qsizetype at = account.indexOf('@');
  const QString typed = at > 0 ? account.mid(at).trimmed() : QString();
  QStringList meant = displaySuffixes();
  // "@a.com" may become "@a.com.test".
  meant.removeIf([&](const QString &suffix) { return !suffix.startsWith(typed, Qt::CaseInsensitive); });
  if (meant.size() == 1 && meant.first().size() == typed.size()) {
    m_account = account.first(at);
    m_suffix = meant.first();
  }
  emit changed();
}

QString RegistrationPageController::accountFault() const {
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[^@\\s]+"),
                                       QRegularExpression::UseUnicodePropertiesOption);
  const QString account = m_account.trimmed();
  if (account.isEmpty()) return "enterEmail";
  return form.match(account).hasMatch() ? QString() : "invalidEmailAccount";
}

QString RegistrationPageController::passwordFault() const { return faultOfNewPassword(m_password, "enterPassword"); }

QString RegistrationPageController::confirmationFault() const {
  if (m_confirmation.isEmpty()) return "enterConfirmPassword";
  return m_confirmation == m_password ? QString() : "passwordsDoNotMatch";
}

QString RegistrationPageController::invitationFault() const {
  return needsInvitation() && m_invitation.trimmed().isEmpty() ? "invitationCodeRequired" : QString();
}

void RegistrationPageController::sendCode() {
  if (accountFault().isEmpty()) m_verification.sendTo(email());
}

void RegistrationPageController::submit() {
  const QString faults =
      accountFault() + m_verification.fault() + passwordFault() + confirmationFault() + invitationFault();
  if (!m_submitting && faults.isEmpty()) detach(registerAccount());
}

QCoro::Task<> RegistrationPageController::registerAccount() {
  const RegistrationRequest request{.email = email(),
                                    .password = m_password,
                                    .emailCode = m_verification.text(),
                                    .inviteCode = m_invitation.trimmed()};
  const auto done = co_await m_submitting.during(m_isPageOpen, m_register(request));
  if (done.failure) m_toasts.showNow(userMessageOf(done.failure, qtTrId("registrationFailed")));
}
