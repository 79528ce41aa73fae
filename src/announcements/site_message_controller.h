#pragma once

#include <QPointer>
#include <QQmlEngine>
#include <QSet>
#include <QTimer>

#include "clock.h"
#include "services.h"
#include "site_message.h"

class ViewRequest;

// The account's unread messages, which run along the dashboard one after another. They are asked for every five minutes
// while somebody uses the window, and kept for the next start.
class SiteMessageController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  // The one that runs now: `id`, `text`, `time` in milliseconds and its `place`, as "2/5"; empty if there is none.
  Q_PROPERTY(QVariantMap current READ current NOTIFY changed)

 public:
  SiteMessageController(const Services &services, XboardApiClient &api, Clock clock);

  QVariantMap current() const;

  Q_INVOKABLE void next();
  // Leads to the page of the present one, or shows its text. It counts as read then.
  Q_INVOKABLE void open();

 signals:
  void changed();

 private:
  bool mayAsk() const;
  void startAnew();
  void follow();
  QCoro::Task<> refresh();
  void take(const QList<SiteMessage> &unread);
  void keep();
  QString queueKey() const;
  QCoro::Task<> showDetail(SiteMessage message);
  QCoro::Task<> markRead(qint64 id);

  const Services m_services;
  XboardApiClient &m_api;
  const Clock m_clock;
  QList<SiteMessage> m_queue;
  int m_index = 0;
  QSet<qint64> m_marking;
  QSet<qint64> m_read;  // which the operator may go on to list for a while
  int m_failures = 0;   // in a row
  std::chrono::system_clock::time_point m_nextRefresh;
  QTimer m_timer;
  StillWanted m_refreshes;
  Wanted m_refresh;  // the present one
  QPointer<ViewRequest> m_detail;
  Existence m_exists;
};
