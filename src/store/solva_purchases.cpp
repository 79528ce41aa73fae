#include "solva_purchases.h"

#include "failure_as.h"
#include "solva_store_api.h"

template <class Type, class T>
static const Type *failureIn(const Outcome<T> &outcome) {
  return outcome.failure ? failureAs<Type>(outcome.failure) : nullptr;
}

QCoro::Task<SolvaProgress> SolvaPurchases::confirm(QString owner, SolvaStoredOrder order, bool again) {
  return m_steps[order.intent.checkoutId].run([=, this] { return confirmNow(owner, order, again); });
}
QCoro::Task<SolvaProgress> SolvaPurchases::check(QString owner, SolvaStoredOrder order) {
  return m_steps[order.intent.checkoutId].run([=, this] { return checkNow(owner, order); });
}
QCoro::Task<SolvaProgress> SolvaPurchases::save(QString owner, SolvaStoredOrder order) {
  return m_steps[order.intent.checkoutId].run([=, this] { return saveNow(owner, order); });
}

QCoro::Task<SolvaProgress> SolvaPurchases::confirmNow(QString owner, SolvaStoredOrder order, bool again) {
  const auto stored = co_await whileWanted(m_exists, outcomeOf(m_history.latest(owner, order)));
  if (!stored.value) co_return {.order = order, .failure = stored.failure};
  SolvaStoredOrder sent = *stored.value;
  if (sent.requestAttempted && (!again || sent.paymentConfirmed)) co_return {.order = sent};
  sent.requestAttempted = true;
  const auto written = co_await whileWanted(m_exists, saveNow(owner, sent));
  if (written.isOther) co_return written;
  if (written.failure) co_return {.order = order, .failure = written.failure};

  const auto answer = co_await whileWanted(m_exists, outcomeOf(m_api.createAccountOrder(sent.intent)));
  const auto *refusal = failureIn<SolvaStoreException>(answer);
  if (answer.value) {
    sent.payment = *answer.value;
    sent.paymentConfirmed = true;
  } else if (refusal && refusal->payment) {
    sent.payment = *refusal->payment;
  }
  const bool isRefused = refusal && refusal->kind == SolvaStoreFailure::api && !sent.payment &&
                         co_await whileWanted(m_exists, isUnknown(sent.intent.orderNumber()));
  if (isRefused) sent.status = SolvaOrderStatus{.orderNo = sent.intent.orderNumber(), .closed = true};
  SolvaProgress progress = co_await whileWanted(m_exists, saveNow(owner, sent));
  progress.isRefused = isRefused;
  if (!progress.failure) progress.failure = answer.failure;
  progress.isConfirmed = answer.value && !progress.failure && progress.order.state() == SolvaOrderState::unpaid;
  co_return progress;
}

QCoro::Task<SolvaProgress> SolvaPurchases::checkNow(QString owner, SolvaStoredOrder order) {
  const auto stored = co_await whileWanted(m_exists, outcomeOf(m_history.latest(owner, order)));
  if (!stored.value) co_return {.order = order, .failure = stored.failure};
  SolvaStoredOrder asked = *stored.value;
  const auto answer = co_await whileWanted(m_exists, outcomeOf(m_api.queryOrderStatus(asked.intent.orderNumber())));
  if (!answer.value) co_return {.order = asked, .failure = answer.failure};
  asked.status = *answer.value;
  SolvaProgress progress = co_await whileWanted(m_exists, saveNow(owner, asked));
  progress.isConfirmed = !progress.failure && progress.order.state() == SolvaOrderState::unpaid;
  co_return progress;
}

QCoro::Task<SolvaProgress> SolvaPurchases::saveNow(QString owner, SolvaStoredOrder order) {
  const auto written = co_await whileWanted(m_exists, outcomeOf(m_history.save(owner, order)));
  if (const auto *conflict = failureIn<SolvaOrderHistoryStore::Conflict>(written))
    co_return {.order = conflict->stored, .isOther = true};
  if (written.failure) co_return {.order = order, .isUnsaved = true, .failure = written.failure};
  emit saved();
  co_return {.order = order};
}

QCoro::Task<bool> SolvaPurchases::isUnknown(QString orderNo) {
  const auto answer = co_await outcomeOf(m_api.queryOrderStatus(orderNo));
  const auto *refusal = failureIn<SolvaStoreException>(answer);
  co_return refusal != nullptr && refusal->kind == SolvaStoreFailure::api;
}
