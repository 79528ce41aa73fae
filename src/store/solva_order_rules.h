#pragma once

#include "owner_document.h"
#include "solva_order.h"

// How a list of orders in the partner's store may change.

// An open order for the same purchase, if there is one.
template <class Intent>
const SolvaOrder<Intent> *findReusableSolvaOrder(const QList<SolvaOrder<Intent>> &orders, const Intent &intent) {
  const auto found = std::ranges::find_if(orders, [&](const SolvaOrder<Intent> &order) {
    return order.isOpen() && order.intent.sameSelection(intent) && order.intent.orderNumber() != intent.orderNumber();
  });
  return found == orders.end() ? nullptr : &*found;
}

// Whether the next one knows all that the stored one does.
template <class Intent>
bool continuesSolvaOrder(const SolvaOrder<Intent> &next, const SolvaOrder<Intent> &stored) {
  const bool isDelivered = stored.status && stored.status->delivered;
  const bool hasAmount = stored.payment && !stored.payment->amountText.isEmpty();
  return next.intent == stored.intent && (next.requestAttempted || !stored.requestAttempted) &&
         (next.paymentConfirmed || !stored.paymentConfirmed) &&
         (next.isPaid() || next.isClosed() || !stored.isPaid()) && (next.isClosed() || !stored.isClosed()) &&
         (!isDelivered || next.isClosed() || (next.status && next.status->delivered)) &&
         (next.payment || !stored.payment) && (next.status || !stored.status) &&
         (!hasAmount || next.payment->amountText == stored.payment->amountText);
}

template <class Intent>
QString solvaOrderNumber(const SolvaOrder<Intent> &order) {
  return order.intent.orderNumber();
}

template <class Intent>
const SolvaOrder<Intent> *rivalOfSolvaOrder(const QList<SolvaOrder<Intent>> &stored, const SolvaOrder<Intent> &next) {
  const auto former = std::ranges::find(stored, solvaOrderNumber(next), &solvaOrderNumber<Intent>);
  const bool isKnown = former != stored.end();
  if (isKnown && !continuesSolvaOrder(next, *former)) return &*former;
  const bool isSentNow = !isKnown || (next.requestAttempted && !former->requestAttempted);
  return isSentNow ? findReusableSolvaOrder(stored, next.intent) : nullptr;
}

template <class Intent>
constexpr typename OwnerDocument<SolvaOrder<Intent>>::Rules solvaOrderRules() {
  using Order = SolvaOrder<Intent>;
  return {.idOf = &solvaOrderNumber<Intent>,
          .madeAt = [](const Order &order) { return order.intent.createdAt; },
          .check = &checkSolvaOrder<Intent>,
          .rivalOf = &rivalOfSolvaOrder<Intent>,
          .isUnsent = [](const Order &order) { return !order.requestAttempted; },
          .isOver = [](const Order &order) { return order.isOver(); }};
}
