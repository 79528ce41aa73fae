#include "verification_code.h"

#include "api_failure_text.h"
#include "toast_host.h"

VerificationCode::VerificationCode(Send send, Wanted isPageOpen, ToastHost &toasts, bool isNeeded,
                                   std::chrono::milliseconds second)
    : m_send(std::move(send)),
      m_isPageOpen(std::move(isPageOpen)),
      m_toasts(toasts),
      m_isNeeded(isNeeded),
      m_untilNext([this] { emit changed(); }, second) {}

void VerificationCode::sendTo(const QString &email) {
  if (!m_sending && !m_untilNext) detach(request(email));
}

void VerificationCode::takeRefusal(const std::exception_ptr &failure) {
  if (m_isNeeded && isOfTypedText(failure)) emit refused();
}

QCoro::Task<> VerificationCode::request(QString email) {
  const auto sent = co_await m_sending.during(m_isPageOpen, m_send(email));
  if (sent.failure) {
    m_toasts.showNow(userMessageOf(sent.failure, qtTrId("verificationApiPending")));
    if (isOfTypedText(sent.failure)) emit addressRefused();
    co_return;
  }
  m_untilNext.start(60);
  emit changed();
  m_toasts.showNow(qtTrId("verificationEmailSent"));
}
