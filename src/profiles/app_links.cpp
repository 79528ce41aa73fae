#include "app_links.h"

#include <QCoreApplication>
#include <QFileOpenEvent>
#include <QUrlQuery>

#include "app_log.h"
#include "endpoint.h"

QString subscriptionInLink(const QUrl &link) {
  if (link.host() != "install-config") return {};
  const QString url = QUrlQuery(link).queryItemValue("url", QUrl::FullyDecoded);
  return isUsableEndpoint(QUrl(url)) ? url : QString();
}

AppLinkListener::AppLinkListener() { qApp->installEventFilter(this); }

void AppLinkListener::start(Handler handler) {
  appLog("initAppLinksListen");
  m_handler = std::move(handler);
  for (const QUrl &link : std::exchange(m_waiting, {})) take(link);
}

bool AppLinkListener::eventFilter(QObject *watched, QEvent *event) {
  if (event->type() != QEvent::FileOpen) return QObject::eventFilter(watched, event);
  take(static_cast<QFileOpenEvent *>(event)->url());
  return true;
}

void AppLinkListener::take(const QUrl &link) {
  if (!m_handler) return m_waiting.append(link);
  appLog("onAppLink: " + link.toString(QUrl::FullyEncoded));
  const QString url = subscriptionInLink(link);
  if (!url.isEmpty()) m_handler(url);
}
