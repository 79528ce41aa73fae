#pragma once

#include "registration_requests.h"
#include "verification_code.h"

// What stands on the page on which a user who forgot his password sets a new one. Each visit has its own.
class PasswordResetPageController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made for each visit")
  Q_PROPERTY(QString email MEMBER m_email NOTIFY changed FINAL)
  Q_PROPERTY(QString password MEMBER m_password NOTIFY changed FINAL)
  // The ids of the texts that tell what is wrong; empty while nothing is.
  Q_PROPERTY(QString emailFault READ emailFault NOTIFY changed FINAL)
  Q_PROPERTY(QString passwordFault READ passwordFault NOTIFY changed FINAL)
  Q_PROPERTY(VerificationCode *verification READ verification CONSTANT FINAL)
  Q_PROPERTY(bool submitting READ submitting NOTIFY changed FINAL)

 public:
  // Sets the password and leaves the page.
  using Reset = std::function<QCoro::Task<>(PasswordResetRequest request)>;

  PasswordResetPageController(Reset reset, VerificationCode::Send sendCode, Wanted isPageOpen, ToastHost &toasts);

  QString emailFault() const;
  QString passwordFault() const;
  VerificationCode *verification() { return &m_verification; }
  bool submitting() const { return m_submitting; }

  Q_INVOKABLE void sendCode();
  Q_INVOKABLE void submit();

 signals:
  void changed();

 private:
  QCoro::Task<> resetPassword();

  const Reset m_reset;
  const Wanted m_isPageOpen;
  ToastHost &m_toasts;
  VerificationCode m_verification;
  QString m_email;
  QString m_password;
  BusyMark m_submitting{[this] { emit changed(); }};
};
