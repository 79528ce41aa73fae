#pragma once

#include <QQmlEngine>

#include "auto_refresh_page_state.h"
#include "busy_mark.h"
#include "named_rows.h"
#include "page_poll_entry.h"
#include "shared_task.h"
#include "ticket_detail_controller.h"
#include "ticket_form_controller.h"

// The user's tickets: the list in the account centre, and the number of answers that he hasn't read, which the
// navigation shows also if he never goes there.
class TicketSyncController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  // Each as `ticket` with: id, subject, details, unread
  Q_PROPERTY(QAbstractItemModel *tickets READ tickets CONSTANT)
  Q_PROPERTY(int count READ count NOTIFY changed)                          // of those that are loaded
  Q_PROPERTY(int status READ status WRITE setStatus NOTIFY statusChanged)  // 0: the open ones are shown, 1: the closed
  Q_PROPERTY(int openCount READ openCount NOTIFY changed)
  Q_PROPERTY(int closedCount READ closedCount NOTIFY changed)
  Q_PROPERTY(bool hasMore READ hasMore NOTIFY changed)
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)
  Q_PROPERTY(bool opening READ opening NOTIFY changed)  // the form

 public:
  TicketSyncController(const Services &services, TicketSyncApi &api);

  QAbstractItemModel *tickets() { return &m_rows; }
  int count() const { return int(m_tickets.size()); }
  int status() const { return m_status; }
  void setStatus(int status);
  int unreadCount() const { return int(m_counts.unread); }
  int openCount() const { return int(m_counts.open); }
  int closedCount() const { return int(m_counts.closed); }
  bool hasMore() const { return m_hasMore; }
  bool loading() const { return m_view.isLoading(m_loading, m_isLoaded || m_failed); }
  bool failed() const { return m_failed; }
  bool opening() const { return m_opening; }

  Q_INVOKABLE void refresh();
  Q_INVOKABLE void loadMore();
  Q_INVOKABLE void openForm();
  Q_INVOKABLE void openTicket(const QString &id);

 signals:
  void changed();
  // Other tickets are shown: from the first one on.
  void statusChanged();
  void created();                // and is in the list by now
  void left(const QString &id);  // its dialog is closed
  // Support has answered since the tickets were last counted. What waited at the login doesn't count.
  void answered();

 private:
  QVariantMap describe(const QString &id) const;
  QCoro::Task<> load(Wanted wanted);
  QCoro::Task<> loadNext();
  QCoro::Task<bool> pollCounts();
  void takeCounts(const TicketCounts &counts);
  void showTickets(const QList<TicketSummaryItem> &tickets);
  void forget();
  void reloadChanged();
  QCoro::Task<> showForm();
  QCoro::Task<> showTicket(qint64 id);

  const Services m_services;
  TicketSyncApi &m_api;
  SharedTask<TicketPage> m_list;
  QList<TicketSummaryItem> m_tickets;
  NamedRows m_rows{{{"ticket", [this](const QString &id) { return describe(id); }}}};
  int m_status = 0;
  int m_page = 0;
  bool m_hasMore = false;
  TicketCounts m_counts;
  bool m_isLoaded = false;
  bool m_failed = false;
  bool m_isStale = false;
  bool m_hasNew = false;
  StillWanted m_lists;         // a page that was asked for before the latest list doesn't continue it
  StillWanted m_countChanges;  // counts that were asked for before a change are too old
  BusyMark m_loading{[this] { emit changed(); }};
  BusyMark m_opening{[this] { emit changed(); }};
  std::map<std::optional<QString>, TicketFormController> m_forms;  // by account
  std::map<qint64, std::shared_ptr<TicketDraft>> m_drafts;         // by ticket
  AutoRefreshPageState m_view;
  PagePollEntry m_poll;
  Existence m_exists;
};
