#include "solva_purchases.h"

#include "failure_as.h"
#include "preference_failure.h"
#include "solva_proxy_api.h"
#include "solva_store_api.h"

namespace {

template <class Order>
bool isUnpaid(const Order &order) {
  return order.state() == SolvaOrderState::unpaid || order.state() == SolvaOrderState::uncertain;
}

// In which the kinds of orders differ.
bool maySendAgain(const SolvaStoredOrder &order) { return !order.paymentConfirmed; }
// A code that has run out is renewed so.
bool maySendAgain(const SolvaProxyReceipt &receipt) { return isUnpaid(receipt); }
auto create(SolvaStoreApi &api, const SolvaCheckoutIntent &intent) { return api.createAccountOrder(intent); }
auto create(SolvaProxyApi &api, const SolvaProxyIntent &intent) { return api.createProxyOrder(intent); }

}  // namespace

const char *solvaStorageText(const std::exception_ptr &failure) {
  return isDiskFull(failure) ? "diskFull" : "solvaStorageFailed";
}

const char *solvaStatusText(SolvaOrderState state, const std::exception_ptr &failure) {
  // If the store never heard of it, there is nothing to wait for.
  const auto *refusal = failureAs<SolvaStoreException>(failure);
  const bool isUnknown = refusal && refusal->kind == SolvaStoreFailure::api;
  return isUnknown && state == SolvaOrderState::uncertain ? "solvaOrderUnknown" : "solvaStatusFailed";
}

template <class Order, class History, class Api>
auto SolvaPurchasesOf<Order, History, Api>::confirm(QString owner, Order order, bool again) -> QCoro::Task<Progress> {
  return m_steps[order.intent.orderNumber()].run([=, this] { return confirmNow(owner, order, again); });
}
template <class Order, class History, class Api>
auto SolvaPurchasesOf<Order, History, Api>::check(QString owner, Order order) -> QCoro::Task<Progress> {
  return m_steps[order.intent.orderNumber()].run([=, this] { return checkNow(owner, order); });
}
template <class Order, class History, class Api>
auto SolvaPurchasesOf<Order, History, Api>::save(QString owner, Order order) -> QCoro::Task<Progress> {
  return m_steps[order.intent.orderNumber()].run([=, this] { return saveNow(owner, order); });
}

template <class Order, class History, class Api>
auto SolvaPurchasesOf<Order, History, Api>::confirmNow(QString owner, Order order, bool again)
    -> QCoro::Task<Progress> {
  const auto stored = co_await whileWanted(m_exists, outcomeOf(m_history.latest(owner, order)));
  if (!stored.value) co_return {.order = order, .failure = stored.failure};
  Order sent = *stored.value;
  if (sent.requestAttempted && !(again && maySendAgain(sent))) co_return {.order = sent};
  if (sent.paymentConfirmed) {
    // Nobody is asked to pay again what he has paid meanwhile.
    const Progress known = co_await whileWanted(m_exists, checkNow(owner, sent));
    if (!known.isConfirmed) co_return known;
    sent = known.order;
  }
  sent.requestAttempted = true;
  const auto written = co_await whileWanted(m_exists, saveNow(owner, sent));
  if (written.isOther) co_return written;
  if (written.failure) co_return {.order = order, .failure = written.failure};

  const auto answer = co_await whileWanted(m_exists, outcomeOf(create(m_api, sent.intent)));
  const auto *refusal = failureAs<SolvaStoreException>(answer.failure);
  if (answer.value) {
    sent.payment = *answer.value;
    sent.paymentConfirmed = true;
  } else if (refusal && refusal->payment) {
    sent.payment = *refusal->payment;
  }
  const bool isRefused = refusal && refusal->kind == SolvaStoreFailure::api && !sent.payment &&
                         co_await whileWanted(m_exists, isUnknown(sent.intent.orderNumber()));
  if (isRefused) sent.status = SolvaOrderStatus{.orderNo = sent.intent.orderNumber(), .closed = true};
  Progress progress = co_await whileWanted(m_exists, saveNow(owner, sent));
  progress.isRefused = isRefused;
  if (!progress.failure) progress.failure = answer.failure;
  progress.isConfirmed = !progress.failure && !progress.isOther && isUnpaid(progress.order);
  co_return progress;
}

template <class Order, class History, class Api>
auto SolvaPurchasesOf<Order, History, Api>::checkNow(QString owner, Order order) -> QCoro::Task<Progress> {
  const auto stored = co_await whileWanted(m_exists, outcomeOf(m_history.latest(owner, order)));
  if (!stored.value) co_return {.order = order, .failure = stored.failure};
  Order asked = *stored.value;
  const auto answer = co_await whileWanted(m_exists, outcomeOf(m_api.queryOrderStatus(asked.intent.orderNumber())));
  if (!answer.value) {
    // Perhaps the store never heard of it.
    const auto *refusal = failureAs<SolvaStoreException>(answer.failure);
    const bool isRefused =
        refusal && (refusal->kind == SolvaStoreFailure::api || refusal->kind == SolvaStoreFailure::http);
    co_return {.order = asked, .isConfirmed = isRefused && !asked.payment, .failure = answer.failure};
  }
  asked.status = *answer.value;
  Progress progress = co_await whileWanted(m_exists, saveNow(owner, asked));
  progress.isConfirmed = !progress.failure && !progress.isOther && isUnpaid(progress.order);
  co_return progress;
}

template <class Order, class History, class Api>
auto SolvaPurchasesOf<Order, History, Api>::saveNow(QString owner, Order order) -> QCoro::Task<Progress> {
  const auto written = co_await whileWanted(m_exists, outcomeOf(m_history.save(owner, order)));
  if (const auto *conflict = failureAs<OwnerDocumentConflict<Order>>(written.failure))
    co_return {.order = conflict->stored, .isOther = true};
  if (written.failure) co_return {.order = order, .isUnsaved = true, .failure = written.failure};
  emit saved();
  co_return {.order = order};
}

template <class Order, class History, class Api>
auto SolvaPurchasesOf<Order, History, Api>::isUnknown(QString orderNo) -> QCoro::Task<bool> {
  const auto answer = co_await outcomeOf(m_api.queryOrderStatus(orderNo));
  const auto *refusal = failureAs<SolvaStoreException>(answer.failure);
  co_return refusal != nullptr && refusal->kind == SolvaStoreFailure::api;
}

template class SolvaPurchasesOf<SolvaStoredOrder, SolvaOrderHistoryStore, SolvaStoreApi>;
template class SolvaPurchasesOf<SolvaProxyReceipt, SolvaProxyReceiptStore, SolvaProxyApi>;
