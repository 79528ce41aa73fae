#pragma once

#include <QObject>

#include "serial_task_queue.h"
#include "solva_order_history.h"
#include "solva_proxy_receipt_store.h"

class SolvaProxyApi;
class SolvaStoreApi;

// Where an order stands after a step.
template <class Order>
struct SolvaProgressOf {
  Order order;
  bool isOther = false;      // one for the same purchase was open already, and goes on instead
  bool isConfirmed = false;  // the store has just been asked, and it may be paid, or sent again if it is uncertain
  bool isUnsaved = false;    // what the store said isn't on the disk
  bool isRefused = false;    // there is no such order, and nothing was paid
  std::exception_ptr failure = {};
};

// The id of the text for an order that can't be read or written.
const char *solvaStorageText(const std::exception_ptr &failure);
// The same for one whose status the store didn't tell.
const char *solvaStatusText(SolvaOrderState state, const std::exception_ptr &failure);

class SolvaPurchaseSignals : public QObject {
  Q_OBJECT
 signals:
  void saved();
};

// Makes orders in the partner's store and follows them, whether or not somebody looks at them: each is written down
// before the store hears of it, and so is what the store answers. Steps of one order wait for each other.
template <class Order, class History, class Api>
class SolvaPurchasesOf : public SolvaPurchaseSignals {
 public:
  using Progress = SolvaProgressOf<Order>;

  SolvaPurchasesOf(History &history, Api &api) : m_history(history), m_api(api) {}

  // One that was sent before is sent again only on purpose.
  QCoro::Task<Progress> confirm(QString owner, Order order, bool again);
  QCoro::Task<Progress> check(QString owner, Order order);
  QCoro::Task<Progress> save(QString owner, Order order);

 private:
  QCoro::Task<Progress> confirmNow(QString owner, Order order, bool again);
  QCoro::Task<Progress> checkNow(QString owner, Order order);
  QCoro::Task<Progress> saveNow(QString owner, Order order);
  QCoro::Task<bool> isUnknown(QString orderNo);

  History &m_history;
  Api &m_api;
  std::map<QString, SerialTaskQueue> m_steps;  // by order
  Existence m_exists;
};

using SolvaPurchases = SolvaPurchasesOf<SolvaStoredOrder, SolvaOrderHistoryStore, SolvaStoreApi>;
using SolvaProgress = SolvaPurchases::Progress;
using SolvaProxyPurchases = SolvaPurchasesOf<SolvaProxyReceipt, SolvaProxyReceiptStore, SolvaProxyApi>;
using SolvaProxyProgress = SolvaProxyPurchases::Progress;
