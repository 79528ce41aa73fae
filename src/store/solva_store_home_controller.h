#pragma once

#include <QQmlEngine>

#include "auto_refresh_page_state.h"
#include "busy_mark.h"
#include "named_rows.h"
#include "solva_checkout_controller.h"
#include "solva_service_page.h"

// The partner's store on the page "Store": what he sells, by type, and what the account has ordered there.
class SolvaStoreHomeController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool shown READ isShown WRITE setShown NOTIFY changed)  // it loads nothing while the page shows plans
  Q_PROPERTY(QVariantList types READ types CONSTANT)  // value, label, icon, page, hasOrders: of their own
  Q_PROPERTY(int type READ type WRITE selectCategory NOTIFY changed)
  Q_PROPERTY(QString search READ search WRITE setSearch NOTIFY changed)
  Q_PROPERTY(int count READ count NOTIFY changed)  // of the products that are found
  Q_PROPERTY(bool loading READ isLoading NOTIFY changed)
  Q_PROPERTY(bool failed READ isFailed NOTIFY changed)
  // In place of products, if the type is a service with a page of its own.
  Q_PROPERTY(SolvaServicePage *service READ service NOTIFY changed)

  Q_PROPERTY(bool ordersView READ ordersView WRITE showOrders NOTIFY changed)
  // Whose orders: a type with a list of its own, or 0 for all others.
  Q_PROPERTY(int ordersType READ ordersType NOTIFY changed)
  // Each as `order` with: name, state, isUnfinished, email, time, number
  Q_PROPERTY(QAbstractItemModel *orders READ orders CONSTANT)
  Q_PROPERTY(int orderCount READ orderCount NOTIFY changed)
  Q_PROPERTY(bool ordersFailed READ areOrdersFailed NOTIFY changed)
  Q_PROPERTY(bool free READ isFree NOTIFY changed)  // for another checkout

 public:
  // By type; `withOrders` begins with what was ordered there.
  using ServicePages = std::map<int, std::function<std::unique_ptr<SolvaServicePage>(bool withOrders)>>;

  SolvaStoreHomeController(const Services &services, SolvaOrderHistoryStore &history, SolvaStoreApi &api,
                           SolvaPurchases &purchases, const OrderedMap<SolvaPaymentMethod, int> &payTypes,
                           ServicePages servicePages = {});

  bool isShown() const { return m_isShown; }
  void setShown(bool shown);
  QVariantList types() const;
  int type() const { return m_type; }
  void selectCategory(int type);
  QString search() const { return m_search; }
  void setSearch(const QString &text);
  int count() const { return int(m_found.size()); }
  bool isLoading() const { return m_page.isLoading(m_loading, m_ordersView || m_service || m_isLoaded || m_isFailed); }
  bool isFailed() const { return m_isFailed; }
  SolvaServicePage *service() const { return m_ordersView ? nullptr : m_service.get(); }
  bool ordersView() const { return m_ordersView; }
  void showOrders(bool shown);
  int ordersType() const { return m_ordersType; }
  QAbstractItemModel *orders() { return &m_orderRows; }
  int orderCount() const { return int(m_orders.size()); }
  bool areOrdersFailed() const { return m_areOrdersFailed; }
  bool isFree() const { return !m_opening; }

  // id, name, words, icon, stock, isSoldOut, delivery, isSlow, price
  Q_INVOKABLE QVariantMap productAt(int place) const;
  Q_INVOKABLE void refresh();
  Q_INVOKABLE void openResourceOrders(int type);
  Q_INVOKABLE void buy(const QString &id);
  Q_INVOKABLE void resume(const QString &checkoutId);

 signals:
  void changed();

 private:
  void open(int type, bool withOrders);
  void openService(bool withOrders);
  QCoro::Task<> load(Wanted wanted);
  QCoro::Task<> loadCatalogue(Wanted wanted);
  QCoro::Task<> loadSavedOrders();
  QCoro::Task<> checkOrders(Wanted wanted);
  QCoro::Task<> openCheckout(SolvaCheckoutItem item);
  void forget();
  void forgetOrders();
  void showProducts();
  const SolvaStoredOrder &orderWithId(const QString &id) const;
  static QVariantMap describeOrder(const SolvaStoredOrder &order);

  const Services m_services;
  SolvaOrderHistoryStore &m_history;
  SolvaStoreApi &m_api;
  SolvaPurchases &m_purchases;
  const OrderedMap<SolvaPaymentMethod, int> m_payTypes;
  const ServicePages m_servicePages;

  bool m_isShown = false;
  int m_type = 3;
  QString m_search;
  QList<SolvaProduct> m_products;
  QList<qsizetype> m_found;  // their places among all
  bool m_isLoaded = false;
  bool m_isFailed = false;
  std::unique_ptr<SolvaServicePage> m_service;
  std::unique_ptr<SolvaCheckoutController> m_checkout;  // the open one, or the last that ended without an order
  bool m_ordersView = false;
  int m_ordersType = 0;
  QList<SolvaStoredOrder> m_orders;
  bool m_areOrdersFailed = false;

  NamedRows m_orderRows{{{"order", [this](const QString &id) { return describeOrder(orderWithId(id)); }}}};
  BusyMark m_loading{[this] { emit changed(); }};
  BusyMark m_opening{[this] { emit changed(); }};
  StillWanted m_orderLoads;
  AutoRefreshPageState m_page;
  Existence m_exists;
};
