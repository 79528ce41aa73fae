#pragma once

#include <QQmlEngine>

#include "busy_mark.h"
#include "countdown.h"
#include "typed_text.h"

class ToastHost;

// The code that comes by e-mail and that the user then types: sent for at most once a minute. It ends with the page
// that it is for.
class VerificationCode : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("belongs to a page")
  Q_PROPERTY(bool needed MEMBER m_isNeeded CONSTANT FINAL)
  Q_PROPERTY(QString typed MEMBER m_typed NOTIFY changed FINAL)
  Q_PROPERTY(QString fault READ fault NOTIFY changed FINAL)  // the id of a text; empty while nothing is wrong
  Q_PROPERTY(bool sending READ sending NOTIFY changed FINAL)
  Q_PROPERTY(int secondsLeft READ secondsLeft NOTIFY changed FINAL)  // until it can be sent for again

 public:
  using Send = std::function<QCoro::Task<>(QString email)>;

  VerificationCode(Send send, Wanted isPageOpen, ToastHost &toasts, bool isNeeded = true,
                   std::chrono::milliseconds second = std::chrono::seconds(1));

  QString text() const { return m_isNeeded ? withoutBlanks(m_typed) : QString(); }
  QString fault() const { return m_isNeeded && text().isEmpty() ? "enterVerificationCode" : QString(); }
  bool sending() const { return m_sending; }
  int secondsLeft() const { return m_untilNext.secondsLeft(); }

  void sendTo(const QString &email);
  // For the page's failure. Whatever else it holds was checked before, here or when the code was sent for.
  void takeRefusal(const std::exception_ptr &failure);

 signals:
  void changed();
  void refused();
  void addressRefused();

 private:
  QCoro::Task<> request(QString email);

  const Send m_send;
  const Wanted m_isPageOpen;
  ToastHost &m_toasts;
  const bool m_isNeeded;
  QString m_typed;
  BusyMark m_sending{[this] { emit changed(); }};
  Countdown m_untilNext;
};
