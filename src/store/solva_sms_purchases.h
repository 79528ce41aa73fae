#pragma once

#include <QObject>

#include "serial_task_queue.h"
#include "shared_task.h"
#include "solva_sms_api.h"

// Where the purchase of a number stands after a step.
struct SolvaSmsProgress {
  SolvaSmsReceipt receipt;
  QString paymentLink = {};  // while it may be paid
  bool isOther = false;      // one for the same target is unconfirmed, and goes on instead
  bool isSoldOut = false;    // no number was reserved, and nothing was paid
  bool isUnsaved = false;    // what the store said isn't on the disk: save() it before anything else
  // A SolvaStoreException if the store's, else the disk's. The receipt is as it is known by now all the same.
  std::exception_ptr failure = {};
};

// Buys numbers from the partner and follows them, whether or not somebody looks: each is written down before the store
// hears of it, and so is what the store answers. Steps of one purchase wait for each other.
class SolvaSmsPurchases : public QObject {
  Q_OBJECT
 public:
  SolvaSmsPurchases(SolvaSmsReceiptStore &receipts, SolvaSmsApi &api) : m_receipts(receipts), m_api(api) {}

  // Whether the receipt is free to be bought. One that stands in its way is settled first if it can be; it may turn out
  // to be paid. Nothing is written down for the new one.
  QCoro::Task<SolvaSmsProgress> review(QString owner, SolvaSmsReceipt receipt);
  // Reserves the number, or goes on with the one that may have been reserved. Who asks twice gets the same answer.
  QCoro::Task<SolvaSmsProgress> confirm(QString owner, SolvaSmsReceipt receipt, SolvaCustomerSession session);
  // Whether it was paid or closed meanwhile.
  QCoro::Task<SolvaSmsProgress> check(QString owner, SolvaSmsReceipt receipt);
  QCoro::Task<SolvaSmsProgress> save(QString owner, SolvaSmsReceipt receipt);

  // The customer's numbers at the store. Of those that were paid or ran out the receipts learn it by and by.
  QCoro::Task<SolvaSmsOrderPage> fetchOrders(QString owner, SolvaCustomerSession session, int page);
  // The order as it is then. Its receipt no longer stands in anybody's way.
  QCoro::Task<SolvaSmsOrder> cancelOrder(QString owner, SolvaCustomerSession session, QString orderNo);

 signals:
  void saved();  // a receipt

 private:
  QCoro::Task<SolvaSmsProgress> confirmNow(QString owner, SolvaSmsReceipt receipt, SolvaCustomerSession session);
  QCoro::Task<SolvaSmsProgress> checkNow(QString owner, SolvaSmsReceipt receipt);
  QCoro::Task<SolvaSmsProgress> saveNow(QString owner, SolvaSmsReceipt receipt);
  QCoro::Task<> checkAll(QString owner, QStringList orderNumbers);

  SolvaSmsReceiptStore &m_receipts;
  SolvaSmsApi &m_api;
  std::map<QString, SerialTaskQueue> m_steps;                       // by purchase
  std::map<QString, SharedTask<SolvaSmsProgress>> m_confirmations;  // by purchase
  Existence m_exists;
};
