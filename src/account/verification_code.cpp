#include "verification_code.h"

#include "api_failure_text.h"
#include "toast_host.h"

VerificationCode::VerificationCode(Send send, Wanted isPageOpen, ToastHost &toasts, bool isNeeded,
                                   std::chrono::milliseconds second)
    : m_send(std::move(send)), m_isPageOpen(std::move(isPageOpen)), m_toasts(toasts), m_isNeeded(isNeeded) {
  m_countdown.setInterval(second);
  connect(&m_countdown, &QTimer::timeout, this, [this] { setSecondsLeft(m_secondsLeft - 1); });
}

void VerificationCode::sendTo(const QString &email) {
  if (!m_sending && m_secondsLeft == 0) detach(request(email));
}

QCoro::Task<> VerificationCode::request(QString email) {
  const auto sent = co_await m_sending.during(m_isPageOpen, m_send(email));
  if (sent.failure) co_return m_toasts.showNow(userMessageOf(sent.failure, qtTrId("verificationApiPending")));
  setSecondsLeft(60);
  m_countdown.start();
  m_toasts.showNow(qtTrId("verificationEmailSent"));
}

void VerificationCode::setSecondsLeft(int seconds) {
  m_secondsLeft = seconds;
  if (seconds == 0) m_countdown.stop();
  emit changed();
}
