#pragma once

#include <QQmlEngine>

#include "auto_refresh_page_state.h"
#include "busy_mark.h"
#include "clock.h"
#include "named_rows.h"
#include "shared_task.h"
#include "traffic_log.h"

// The page "Traffic": what was used day by day, and what is left of the plan.
class TrafficUsageController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  // Each as `figures`: date, download, upload, rate and what was charged for it
  Q_PROPERTY(QAbstractItemModel *records READ records CONSTANT)
  Q_PROPERTY(int count READ count NOTIFY changed)
  Q_PROPERTY(QString today READ today NOTIFY changed)
  Q_PROPERTY(QString thisMonth READ thisMonth NOTIFY changed)
  Q_PROPERTY(QString remaining READ remaining NOTIFY changed)
  Q_PROPERTY(QString total READ total NOTIFY changed)
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)

 public:
  using Refresh = std::function<QCoro::Task<bool>()>;

  TrafficUsageController(const Services &services, XboardApiClient &api, Refresh refreshSubscription, Clock clock);

  QAbstractItemModel *records() { return &m_rows; }
  int count() const { return int(m_records.size()); }
  QString today() const;
  QString thisMonth() const;
  QString remaining() const;
  QString total() const;
  bool loading() const { return m_view.isLoading(m_loading, m_isLoaded || m_failed); }
  bool failed() const { return m_failed; }

  // The account's plan too.
  Q_INVOKABLE void refresh();

 signals:
  void changed();

 private:
  using Log = QList<TrafficUsageRecord>;

  QCoro::Task<> load(Wanted wanted);
  QCoro::Task<> refreshPlan();
  void show(Log records);
  void forget();
  QString chargedWhere(const std::function<bool(QDate day)> &counts) const;

  const Services m_services;
  XboardApiClient &m_api;
  const Refresh m_refreshSubscription;
  const Clock m_clock;
  SharedTask<Log> m_log{{.freshFor = std::chrono::seconds(15)}};
  Log m_records;
  NamedRows m_rows;
  bool m_isLoaded = false;
  bool m_failed = false;
  bool m_isAskedFor = false;  // by the user, and not yet answered
  BusyMark m_loading{[this] { emit changed(); }};
  AutoRefreshPageState m_view;
  Existence m_exists;
};
