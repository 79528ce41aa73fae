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
  m_account = account.trimmed();
  for (const QString &suffix : displaySuffixes())
    if (m_account.endsWith(suffix, Qt::CaseInsensitive)) m_suffix = suffix;
  emit changed();
}

QString RegistrationPageController::localPart() const {
  return m_account.endsWith(m_suffix, Qt::CaseInsensitive) ? m_account.chopped(m_suffix.size()) : m_account;
}

QString RegistrationPageController::accountFault() const {
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[^@\\s]+"),
                                       QRegularExpression::UseUnicodePropertiesOption);
  static const QRegularExpression wholeAddress(QRegularExpression::anchoredPattern("[^@\\s]+@[^@\\s]+\\.[^@\\s]+"));
  if (m_account.isEmpty()) return "enterEmail";
  if (form.match(localPart()).hasMatch()) return {};
  return wholeAddress.match(m_account).hasMatch() ? "emailProviderNotAccepted" : "invalidEmailAccount";
}

QString RegistrationPageController::passwordFault() const { return faultOfNewPassword(m_password, "enterPassword"); }

QString RegistrationPageController::confirmationFault() const {
  if (m_confirmation.isEmpty()) return "enterConfirmPassword";
  return m_confirmation == m_password ? QString() : "passwordsDoNotMatch";
}

QString RegistrationPageController::invitationCode() const {
  // Friends are sent a link that ends with it, perhaps in a message.
  static const QRegularExpression link("https?://\\S*[/=]([\\w%+-]+)");
  const auto found = link.match(m_invitation);
  return found.hasMatch() ? found.captured(1) : m_invitation.trimmed();
}

QString RegistrationPageController::invitationFault() const {
  return needsInvitation() && invitationCode().isEmpty() ? "invitationCodeRequired" : QString();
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
  const RegistrationRequest request{
      .email = email(), .password = m_password, .emailCode = m_verification.text(), .inviteCode = invitationCode()};
  const auto done = co_await m_submitting.during(m_isPageOpen, m_register(request));
  if (!done.failure) co_return;
  m_toasts.showNow(userMessageOf(done.failure, qtTrId("registrationFailed")));
  m_verification.takeRefusal(done.failure);
}
