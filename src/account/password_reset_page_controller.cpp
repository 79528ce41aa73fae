#include "password_reset_page_controller.h"

#include "api_failure_text.h"
#include "login_checks.h"
#include "toast_host.h"

PasswordResetPageController::PasswordResetPageController(Reset reset, VerificationCode::Send sendCode,
                                                         Wanted isPageOpen, ToastHost &toasts)
    : m_reset(std::move(reset)),
      m_isPageOpen(isPageOpen),
      m_toasts(toasts),
      m_verification(std::move(sendCode), isPageOpen, toasts) {}

QString PasswordResetPageController::emailFault() const { return faultOfEmail(m_email, "enterEmailAddress"); }

QString PasswordResetPageController::passwordFault() const {
  return faultOfNewPassword(m_password, "enterNewPassword");
}

void PasswordResetPageController::sendCode() {
  if (emailFault().isEmpty()) m_verification.sendTo(m_email.trimmed());
}

void PasswordResetPageController::submit() {
  const QString faults = emailFault() + m_verification.fault() + passwordFault();
  if (!m_submitting && faults.isEmpty()) detach(resetPassword());
}

QCoro::Task<> PasswordResetPageController::resetPassword() {
  const PasswordResetRequest request{.email = m_email.trimmed(), .code = m_verification.text(), .password = m_password};
  const auto done = co_await m_submitting.during(m_isPageOpen, m_reset(request));
  if (!done.failure) co_return;
  m_toasts.showNow(userMessageOf(done.failure, qtTrId("passwordResetFailed")));
  m_verification.takeRefusal(done.failure);
}
