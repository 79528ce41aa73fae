#pragma once

#include <QObject>
#include <QUrl>
#include <functional>

// Takes the links by which other programs call this one, such as "tarsil://install-config?url=…". They may come before
// anybody listens: the first starts the program.
class AppLinkListener : public QObject {
  Q_OBJECT
 public:
  AppLinkListener();

  // The handler gets the http or https address of each subscription that a link offers.
  using Handler = std::function<void(const QString &url)>;
  void start(Handler handler);

 protected:
  bool eventFilter(QObject *watched, QEvent *event) override;

 private:
  void take(const QUrl &link);

  Handler m_handler;
  QList<QUrl> m_waiting;
};

// The address in a link that offers a subscription; empty if there is none.
QString subscriptionInLink(const QUrl &link);
