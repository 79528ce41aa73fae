#pragma once

#include <QQmlEngine>

#include "auto_refresh_page_state.h"
#include "busy_mark.h"
#include "enum_text.h"
#include "named_rows.h"
#include "plan.h"
#include "plan_order.h"

class PlanCatalog;

// The kinds by which plans are told apart, as the page "Store" lists them.
enum class PlanType { all, recurring, oneTime };

// The page "Store": the plans that can be bought, and for which period.
class PlanCatalogController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(QString planType READ planType WRITE selectPlanType NOTIFY changed)
  // Those of this kind, each as `plan` with: id, name, description, isCurrent, periods (value, text), period,
  // periodText, amount (without its sign; empty if free), isOneTime, traffic, speed, devices, isSoldOut, isForSale
  Q_PROPERTY(QAbstractItemModel *plans READ plans CONSTANT)
  Q_PROPERTY(int count READ count NOTIFY changed)
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)
  Q_PROPERTY(QUrl base READ base NOTIFY changed)  // for links in descriptions

 public:
  PlanCatalogController(const Services &services, PlanCatalog &catalog, OpenPlanOrder openPlanOrder);

  QString planType() const { return nameOf(m_planType); }
  void selectPlanType(const QString &type);
  QAbstractItemModel *plans() { return &m_rows; }
  int count() const { return int(m_rows.names().size()); }
  bool loading() const { return m_page.isLoading(m_loading, m_plans || m_failed); }
  bool failed() const { return m_failed; }
  QUrl base() const;

  Q_INVOKABLE void choosePeriod(const QString &planId, const QString &period);
  Q_INVOKABLE void refresh();
  Q_INVOKABLE void openLink(const QString &address) { detach(open(address)); }
  Q_INVOKABLE void buyPlan(const QString &planId);

 signals:
  void changed();

 private:
  void showPlans();
  bool isShown(const Plan &plan) const;
  QStringList periodsOf(const Plan &plan) const;
  QString periodOf(const Plan &plan) const;
  const Plan *planWithId(const QString &id) const;
  QVariantMap describe(const Plan &plan) const;
  QCoro::Task<> loadPlans(Wanted wanted);
  QCoro::Task<> order(Plan plan);
  QCoro::Task<> open(QString address);
  void forget();

  const Services m_services;
  PlanCatalog &m_catalog;
  const OpenPlanOrder m_openPlanOrder;
  PlanType m_planType = PlanType::all;
  std::optional<QList<Plan>> m_plans;
  QHash<qint64, QString> m_periods;  // that were chosen, by plan
  NamedRows m_rows{{{"plan", [this](const QString &id) { return describe(*planWithId(id)); }}}};
  bool m_failed = false;
  bool m_isStale = false;
  BusyMark m_loading{[this] { emit changed(); }};
  BusyMark m_ordering{[this] { emit changed(); }};
  AutoRefreshPageState m_page;
  Existence m_exists;
};
