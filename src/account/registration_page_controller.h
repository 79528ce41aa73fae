#pragma once

#include "records/account.h"
#include "registration_requests.h"
#include "verification_code.h"

// What stands on the page on which a new user makes his account. Each visit has its own.
class RegistrationPageController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made for each visit")
  // The e-mail address before its at-sign, or the whole: then its suffix is chosen with it.
  Q_PROPERTY(QString account MEMBER m_account WRITE setAccount NOTIFY changed FINAL)
  Q_PROPERTY(QStringList suffixes READ displaySuffixes CONSTANT FINAL)
  Q_PROPERTY(QString suffix MEMBER m_suffix NOTIFY changed FINAL)
  Q_PROPERTY(QString password MEMBER m_password NOTIFY changed FINAL)
  Q_PROPERTY(QString confirmation MEMBER m_confirmation NOTIFY changed FINAL)
  Q_PROPERTY(QString invitation MEMBER m_invitation NOTIFY changed FINAL)
  Q_PROPERTY(bool needsInvitation READ needsInvitation CONSTANT FINAL)
  // The ids of the texts that tell what is wrong; empty while nothing is.
  Q_PROPERTY(QString accountFault READ accountFault NOTIFY changed FINAL)
  Q_PROPERTY(QString passwordFault READ passwordFault NOTIFY changed FINAL)
  Q_PROPERTY(QString confirmationFault READ confirmationFault NOTIFY changed FINAL)
  Q_PROPERTY(QString invitationFault READ invitationFault NOTIFY changed FINAL)
  Q_PROPERTY(VerificationCode *verification READ verification CONSTANT FINAL)
  Q_PROPERTY(bool submitting READ submitting NOTIFY changed FINAL)

 public:
  // Makes the account and leaves the page.
  using Register = std::function<QCoro::Task<>(RegistrationRequest request)>;

  RegistrationPageController(const RegistrationConfig &config, Register registerAccount,
                             VerificationCode::Send sendCode, Wanted isPageOpen, ToastHost &toasts);

  void setAccount(const QString &account);
  QStringList displaySuffixes() const;
  bool needsInvitation() const { return m_config.inviteForce; }
  QString accountFault() const;
  QString passwordFault() const;
  QString confirmationFault() const;
  QString invitationFault() const;
  VerificationCode *verification() { return &m_verification; }
  bool submitting() const { return m_submitting; }

  Q_INVOKABLE void sendCode();
  Q_INVOKABLE void submit();

 signals:
  void changed();

 private:
  QString localPart() const;
  QString email() const { return localPart() + m_suffix; }
  QString invitationCode() const;
  QCoro::Task<> registerAccount();

  const RegistrationConfig m_config;
  const Register m_register;
  const Wanted m_isPageOpen;
  ToastHost &m_toasts;
  VerificationCode m_verification;
  QString m_account;
  QString m_suffix;
  QString m_password;
  QString m_confirmation;
  QString m_invitation;
  BusyMark m_submitting{[this] { emit changed(); }};
};
