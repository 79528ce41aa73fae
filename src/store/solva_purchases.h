#pragma once

#include <QObject>

#include "serial_task_queue.h"
#include "solva_order_history.h"

class SolvaStoreApi;

// Where an order stands after a step.
struct SolvaProgress {
  SolvaStoredOrder order;
  bool isOther = false;      // one for the same purchase was open already, and goes on instead
  bool isConfirmed = false;  // the store has just said that it may be paid
  bool isUnsaved = false;    // what the store said isn't on the disk
  bool isRefused = false;    // there is no such order, and nothing was paid
  std::exception_ptr failure = {};
};

// Makes orders in the partner's store and follows them, whether or not somebody looks at them: each is written down
// before the store hears of it, and so is what the store answers. Steps of one order wait for each other.
class SolvaPurchases : public QObject {
  Q_OBJECT
 public:
  SolvaPurchases(SolvaOrderHistoryStore &history, SolvaStoreApi &api) : m_history(history), m_api(api) {}

  // One that was sent before is sent again only on purpose.
  QCoro::Task<SolvaProgress> confirm(QString owner, SolvaStoredOrder order, bool again);
  QCoro::Task<SolvaProgress> check(QString owner, SolvaStoredOrder order);
  QCoro::Task<SolvaProgress> save(QString owner, SolvaStoredOrder order);

 signals:
  void saved();

 private:
  QCoro::Task<SolvaProgress> confirmNow(QString owner, SolvaStoredOrder order, bool again);
  QCoro::Task<SolvaProgress> checkNow(QString owner, SolvaStoredOrder order);
  QCoro::Task<SolvaProgress> saveNow(QString owner, SolvaStoredOrder order);
  QCoro::Task<bool> isUnknown(QString orderNo);

  SolvaOrderHistoryStore &m_history;
  SolvaStoreApi &m_api;
  std::map<QString, SerialTaskQueue> m_steps;  // by order
  Existence m_exists;
};
