#pragma once

#include <QQmlEngine>

#include "busy_mark.h"
#include "countdown.h"
#include "solva_customer_session.h"

class SolvaSmsApi;

// A customer signs in to the partner's store by a code that comes by e-mail. That holds for an hour or two, also after
// a restart.
class SolvaCustomerLogin : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("belongs to a page")
  Q_PROPERTY(QString email MEMBER m_email NOTIFY changed)
  Q_PROPERTY(QString emailError READ emailError NOTIFY changed)
  Q_PROPERTY(QString code MEMBER m_code NOTIFY changed)
  Q_PROPERTY(QString codeError READ codeError NOTIFY changed)
  Q_PROPERTY(bool codeSent READ isCodeSent NOTIFY changed)     // to this e-mail
  Q_PROPERTY(int secondsLeft READ secondsLeft NOTIFY counted)  // until a code can be sent for again
  Q_PROPERTY(bool sending READ isSending NOTIFY changed)
  Q_PROPERTY(bool verifying READ isVerifying NOTIFY changed)
  Q_PROPERTY(bool failed READ hasFailed NOTIFY changed)  // by no fault of the customer's

 public:
  SolvaCustomerLogin(QString owner, SolvaCustomerSessionStore &sessions, SolvaSmsApi &api);

  // Fails if what is kept can't be read. Then he signs in anew.
  QCoro::Task<> load();
  bool isLoaded() const { return m_isLoaded; }
  // Null without a login that still holds.
  const SolvaCustomerSession *session() const { return m_session && m_session->isValid() ? &*m_session : nullptr; }

  QString emailError() const;
  QString codeError() const;
  bool isCodeSent() const;
  int secondsLeft() const { return m_untilNextCode.secondsLeft(); }
  bool isSending() const { return m_sending; }
  bool isVerifying() const { return m_verifying; }
  bool hasFailed() const { return m_hasFailed; }

  Q_INVOKABLE void sendCode();
  Q_INVOKABLE void verify();
  Q_INVOKABLE void signOut();

 signals:
  void changed();
  void counted();  // by itself: a screen reader would read the service or country in use each second
  void signedIn();
  void codeRefused();

 private:
  QCoro::Task<> requestCode();
  QCoro::Task<> verifyCode();
  QCoro::Task<> forget(SolvaCustomerSession session);
  void enter(const SolvaCustomerSession &session);

  const QString m_owner;
  SolvaCustomerSessionStore &m_sessions;
  SolvaSmsApi &m_api;

  bool m_isLoaded = false;
  std::optional<SolvaCustomerSession> m_session;
  QTimer m_end;

  QString m_email;
  QString m_code;
  QString m_refusedCode;
  QString m_challenge;
  QString m_challengeEmail;
  bool m_hasFailed = false;

  Countdown m_untilNextCode{[this] { emit counted(); }};
  BusyMark m_sending{[this] { emit changed(); }};
  BusyMark m_verifying{[this] { emit changed(); }};
  Existence m_exists;
};
