#pragma once

#include "deployment.h"
#include "retry_timer.h"
#include "solva_proxy_form.h"
#include "solva_purchases.h"
#include "solva_service_page.h"

struct Services;

// The partner's IP services: what is put together and ordered there, and what became of it. What the user ordered goes
// on in SolvaProxyPurchases without him.
class SolvaProxyIpController : public SolvaServicePage {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made in C++")
  Q_PROPERTY(QString stage READ stage NOTIFY changed)  // "shop", "orders", "order"
  Q_PROPERTY(QString error READ error NOTIFY changed)
  Q_PROPERTY(QString failed READ failed NOTIFY changed)  // what was being done, as in `doing`
  Q_PROPERTY(bool unsaved READ isUnsaved NOTIFY changed)

  // What is bought, and for whom.
  Q_PROPERTY(SolvaProxyForm *form READ form CONSTANT)
  Q_PROPERTY(bool loading READ isLoading NOTIFY changed)
  Q_PROPERTY(QString total READ total NOTIFY changed)  // empty until the store was asked
  Q_PROPERTY(QString email MEMBER m_email NOTIFY changed)
  Q_PROPERTY(QString emailError READ emailError NOTIFY changed)
  Q_PROPERTY(QString remark MEMBER m_remark NOTIFY changed)
  Q_PROPERTY(QVariantList methods READ methods CONSTANT)  // value, text
  Q_PROPERTY(int method MEMBER m_method NOTIFY changed)

  // Each as `order` with: name, state, isUnfinished, email, time, number
  Q_PROPERTY(QAbstractItemModel *orders READ orders CONSTANT)
  Q_PROPERTY(int orderCount READ orderCount NOTIFY changed)

  // The one that is open: state, number, rows (label, value)
  Q_PROPERTY(QVariantMap order READ order NOTIFY changed)
  // How it is paid: label, amount, code, note
  Q_PROPERTY(QVariantMap payment READ payment NOTIFY changed)
  Q_PROPERTY(bool sent READ isSent NOTIFY changed)
  Q_PROPERTY(bool payable READ isPayable NOTIFY changed)
  Q_PROPERTY(bool confirmable READ isConfirmable NOTIFY changed)

 public:
  SolvaProxyIpController(const Services &services, const Deployment::Store &store, SolvaProxyReceiptStore &history,
                         SolvaProxyApi &api, SolvaProxyPurchases &purchases, bool withOrders);

  QCoro::Task<> load(Wanted wanted) override;

  QString stage() const { return m_order ? "order" : m_ordersView ? "orders" : "shop"; }
  QString error() const { return m_error ? qtTrId(m_error) : QString(); }
  QString failed() const { return m_failed; }
  bool isUnsaved() const { return m_isUnsaved; }
  SolvaProxyForm *form() { return &m_form; }
  bool isLoading() const { return m_loading || (!m_isLoaded && !m_error); }
  QString total() const;
  QString emailError() const;
  QVariantList methods() const;
  QAbstractItemModel *orders() { return &m_orderRows; }
  int orderCount() const { return int(m_orders.size()); }
  QVariantMap order() const;
  QVariantMap payment() const;
  bool isSent() const { return m_order && m_order->requestAttempted; }
  bool isPayable() const;
  // A request that was sent goes out again only after the store was asked what became of it.
  bool isConfirmable() const { return isPayable() && !m_isUnsaved && (!isSent() || isConfirmed()); }

  Q_INVOKABLE void reload();
  Q_INVOKABLE void requestQuote();
  Q_INVOKABLE void review();
  Q_INVOKABLE void confirm();
  Q_INVOKABLE void refreshStatus();
  Q_INVOKABLE void save();
  Q_INVOKABLE void showOrders();
  Q_INVOKABLE void openOrder(const QString &number);
  Q_INVOKABLE void shop();

 private:
  void tell(const char *error, const QString &failed = {});
  QCoro::Task<> loadOrders(Wanted wanted);
  QCoro::Task<> checkOrders(Wanted wanted);
  QCoro::Task<> loadServices(Wanted wanted);
  QCoro::Task<> loadOptions();
  QCoro::Task<> runQuote();
  QCoro::Task<> prepareOrder();
  QCoro::Task<> runConfirm();
  QCoro::Task<> runSave();
  QCoro::Task<> checkStatus();
  QCoro::Task<> poll();
  QCoro::Task<SolvaProxyProgress> run(QString doing, QCoro::Task<SolvaProxyProgress> step);
  void take(const SolvaProxyProgress &progress, const Wanted &isSameVisit);
  bool isConfirmed() const { return m_confirmed && m_confirmed(); }
  QVariantMap describeOrder(const SolvaProxyReceipt &order) const;
  QString labelOf(int method) const;

  const Deployment::Store m_store;
  SolvaProxyReceiptStore &m_history;
  SolvaProxyApi &m_api;
  SolvaProxyPurchases &m_purchases;

  SolvaProxyForm m_form;
  bool m_isLoaded = false;
  std::optional<qint64> m_quote;  // in cents
  QString m_email;
  QString m_remark;
  int m_method = 0;

  bool m_ordersView;
  QList<SolvaProxyReceipt> m_orders;
  std::optional<SolvaProxyReceipt> m_order;
  bool m_isUnsaved = false;
  Wanted m_confirmed;  // for as long as the store's word on the order holds
  RetryTimer m_poll{std::chrono::seconds(5), [this] { detach(poll()); }};

  const char *m_error = nullptr;
  QString m_failed;
  NamedRows m_orderRows{{{"order", [this](const QString &number) {
                            return describeOrder(m_orders[m_orderRows.names().indexOf(number)]);
                          }}}};
  BusyMark m_loading{[this] { emit changed(); }};
  StillWanted m_optionLoads;
  Existence m_exists;
};
