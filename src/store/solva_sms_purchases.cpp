#include "solva_sms_purchases.h"

#include "failure_as.h"
#include "solva_fields.h"

// What is known of a receipt after the store refused to reserve its number.
static SolvaSmsReceipt afterRefusal(SolvaSmsReceipt receipt, const Json &data) {
  const QString orderNo = trimmedTextIn(data, {"payOrder"});
  if (receipt.orderNo.isEmpty() && isSmsOrderNumber(orderNo)) receipt.orderNo = orderNo;
  const QString supportOrderNo = trimmedTextIn(data, {"supportOrderNo"});
  if (!supportOrderNo.isEmpty()) receipt.supportOrderNo = supportOrderNo;

  const Json mayRetry = data.value("retryable", Json());
  const QString status = trimmedTextIn(data, {"status"});
  receipt.retryBlocked = mayRetry == false;
  receipt.terminal = mayRetry == true && orderNo.isEmpty() && receipt.orderNo.isEmpty() &&
                     (status == "invalid" || status == "unavailable");
  return receipt;
}

QCoro::Task<SolvaSmsProgress> SolvaSmsPurchases::review(QString owner, SolvaSmsReceipt receipt) {
  for (;;) {
    const auto stored = co_await whileWanted(m_exists, outcomeOf(m_receipts.load(owner)));
    if (!stored.value) co_return {.receipt = receipt, .failure = stored.failure};
    const SolvaSmsReceipt *rival = findUnconfirmedSolvaSms(*stored.value, receipt);
    if (!rival) co_return {.receipt = receipt};
    SolvaSmsProgress settled = co_await whileWanted(m_exists, check(owner, *rival));
    settled.isOther = true;
    if (settled.failure || !settled.receipt.terminal) co_return settled;
  }
}

QCoro::Task<SolvaSmsProgress> SolvaSmsPurchases::confirm(QString owner, SolvaSmsReceipt receipt,
                                                         SolvaCustomerSession session) {
  return m_confirmations[receipt.requestId].run(
      [=, this] { return m_steps[receipt.requestId].run([=, this] { return confirmNow(owner, receipt, session); }); });
}
QCoro::Task<SolvaSmsProgress> SolvaSmsPurchases::check(QString owner, SolvaSmsReceipt receipt) {
  return m_steps[receipt.requestId].run([=, this] { return checkNow(owner, receipt); });
}
QCoro::Task<SolvaSmsProgress> SolvaSmsPurchases::save(QString owner, SolvaSmsReceipt receipt) {
  return m_steps[receipt.requestId].run([=, this] { return saveNow(owner, receipt); });
}

QCoro::Task<SolvaSmsProgress> SolvaSmsPurchases::confirmNow(QString owner, SolvaSmsReceipt receipt,
                                                            SolvaCustomerSession session) {
  const SolvaSmsProgress known = co_await whileWanted(m_exists, checkNow(owner, receipt));
  SolvaSmsReceipt sent = known.receipt;
  if (known.failure || !sent.isRecoverable()) co_return known;
  if (!session.isValid() || session.email != sent.email)
    co_return {.receipt = sent,
               .failure = std::make_exception_ptr(SolvaStoreException(SolvaStoreFailure::invalidInput))};

  if (!sent.attempted) sent.createdAt = QDateTime::currentDateTimeUtc();
  sent.attempted = true;
  const SolvaSmsProgress written = co_await whileWanted(m_exists, saveNow(owner, sent));
  if (written.isOther) co_return written;
  if (written.failure) co_return {.receipt = known.receipt, .failure = written.failure};

  const auto answer = co_await whileWanted(m_exists, outcomeOf(m_api.createOrder(sent, session)));
  if (answer.value)
    sent = answer.value->receipt;
  else if (const auto *refusal = failureAs<SolvaStoreException>(answer.failure))
    sent = afterRefusal(sent, refusal->data);
  SolvaSmsProgress progress = co_await whileWanted(m_exists, saveNow(owner, sent));
  progress.isSoldOut = sent.terminal;
  if (!progress.failure) progress.failure = answer.failure;
  if (!progress.failure && progress.receipt.isRecoverable()) progress.paymentLink = answer.value->link;
  co_return progress;
}

QCoro::Task<SolvaSmsProgress> SolvaSmsPurchases::checkNow(QString owner, SolvaSmsReceipt receipt) {
  const auto stored = co_await whileWanted(m_exists, outcomeOf(m_receipts.latest(owner, receipt)));
  if (!stored.value) co_return {.receipt = receipt, .failure = stored.failure};
  SolvaSmsReceipt asked = *stored.value;
  if (!asked.isUnconfirmed()) co_return {.receipt = asked};
  if (asked.orderNo.isEmpty()) {
    // It never showed a code, so nobody paid it.
    asked.terminal = asked.isExpired() && asked.supportOrderNo.isEmpty() && !asked.retryBlocked;
  } else {
    const auto answer = co_await whileWanted(m_exists, outcomeOf(m_api.queryOrderState(asked.orderNo)));
    if (!answer.value) co_return {.receipt = asked, .failure = answer.failure};
    asked.paid = answer.value == SolvaSmsOrderState::paid;
    asked.terminal = answer.value == SolvaSmsOrderState::closed;
  }
  if (asked == *stored.value) co_return {.receipt = asked};
  co_return co_await whileWanted(m_exists, saveNow(owner, asked));
}

QCoro::Task<SolvaSmsProgress> SolvaSmsPurchases::saveNow(QString owner, SolvaSmsReceipt receipt) {
  const auto written = co_await whileWanted(m_exists, outcomeOf(m_receipts.save(owner, receipt)));
  const auto *conflict = failureAs<SolvaSmsReceiptStore::Conflict>(written.failure);
  if (conflict) co_return {.receipt = conflict->stored, .isOther = true};
  if (written.failure) co_return {.receipt = receipt, .isUnsaved = true, .failure = written.failure};
  emit saved();
  co_return {.receipt = receipt};
}

QCoro::Task<SolvaSmsOrderPage> SolvaSmsPurchases::fetchOrders(QString owner, SolvaCustomerSession session, int page) {
  const SolvaSmsOrderPage fetched = co_await whileWanted(m_exists, m_api.fetchCustomerOrders(session, page));
  QStringList paid;
  for (const SolvaSmsOrder &order : fetched.orders)
    if (order.paid) paid << order.orderNo;
  detach(checkAll(owner, paid));
  co_return SolvaSmsOrderPage(fetched);
}

QCoro::Task<SolvaSmsOrder> SolvaSmsPurchases::cancelOrder(QString owner, SolvaCustomerSession session,
                                                          QString orderNo) {
  auto cancelled = co_await whileWanted(m_exists, outcomeOf(m_api.cancelOrder(session, orderNo)));
  if (cancelled.failure) {  // it may have worked all the same
    const auto order = co_await whileWanted(m_exists, outcomeOf(m_api.syncOrder(session, orderNo)));
    if (order.value && !order.value->canCancel) cancelled = order;
  }
  co_await whileWanted(m_exists, checkAll(owner, {orderNo}));
  co_return cancelled.get();
}

// Also those that ran out meanwhile. One that can't be checked stays unconfirmed, and is asked for again before it
// stands in anybody's way.
QCoro::Task<> SolvaSmsPurchases::checkAll(QString owner, QStringList orderNumbers) {
  const auto stored = co_await whileWanted(m_exists, outcomeOf(m_receipts.load(owner)));
  const auto receipts = stored.value.value_or(QList<SolvaSmsReceipt>());
  for (const SolvaSmsReceipt &receipt : receipts)
    if (receipt.isUnconfirmed() && (receipt.isExpired() || orderNumbers.contains(receipt.orderNo)))
      co_await whileWanted(m_exists, check(owner, receipt));
}
