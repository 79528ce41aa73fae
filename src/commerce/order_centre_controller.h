#pragma once

#include <QQmlEngine>

#include "auto_refresh_page_state.h"
#include "busy_mark.h"
#include "named_rows.h"
#include "orders.h"
#include "shared_task.h"

// The page "My orders": what the account has ordered, six to a page, and what can be done with each order.
class OrderCentreController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  // Those of the page, each as `order` with: number, title, created, period, amount, status, statusText
  Q_PROPERTY(QAbstractItemModel *orders READ orders CONSTANT)
  Q_PROPERTY(int count READ count NOTIFY changed)  // on all pages
  Q_PROPERTY(int page READ page WRITE setPage NOTIFY changed)
  Q_PROPERTY(int pageCount READ pageCount NOTIFY changed)
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)
  Q_PROPERTY(QString opening READ opening NOTIFY changed)  // the order whose details load
  Q_PROPERTY(QString cancelling READ cancelling NOTIFY changed)

 public:
  OrderCentreController(const Services &services, OrderRequests &requests, OrderChanges &changes);

  QAbstractItemModel *orders() { return &m_rows; }
  int count() const { return int(m_orders.size()); }
  int page() const { return m_page; }  // from 1
  void setPage(int page);
  int pageCount() const;
  bool loading() const { return m_view.isLoading(m_loading, m_isLoaded || m_failed); }
  bool failed() const { return m_failed; }
  QString opening() const { return m_opening ? m_opened : QString(); }
  QString cancelling() const { return m_cancelling ? m_cancelled : QString(); }

  Q_INVOKABLE void refresh();
  Q_INVOKABLE void openDetail(const QString &number);
  Q_INVOKABLE void cancelPendingOrder(const QString &number);

 signals:
  void changed();

 private:
  using List = QList<XboardOrder>;

  QVariantMap describe(const QString &number) const;
  void showPage();
  QCoro::Task<> load(Wanted wanted);
  void forget();
  QCoro::Task<> showDetail(QString number);
  QCoro::Task<> cancel(QString number);
  void tell(const QString &label, const std::exception_ptr &failure);
  static QVariantList factsOf(const XboardOrder &order);

  const Services m_services;
  OrderRequests &m_requests;
  OrderChanges &m_changes;
  SharedTask<List> m_list{{.freshFor = std::chrono::seconds(30)}};
  List m_orders;
  NamedRows m_rows{{{"order", [this](const QString &number) { return describe(number); }}}};
  int m_page = 1;
  bool m_isLoaded = false;
  bool m_failed = false;
  bool m_isStale = false;
  QString m_opened, m_cancelled;
  BusyMark m_loading{[this] { emit changed(); }};
  BusyMark m_opening{[this] { emit changed(); }};
  BusyMark m_cancelling{[this] { emit changed(); }};
  AutoRefreshPageState m_view;
  Existence m_exists;
};
