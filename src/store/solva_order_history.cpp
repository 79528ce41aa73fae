#include "solva_order_history.h"

#include "solva_product.h"

static QString idOf(const SolvaStoredOrder &order) { return order.intent.checkoutId; }

static const SolvaStoredOrder *rivalOf(const QList<SolvaStoredOrder> &stored, const SolvaStoredOrder &next) {
  const auto former = std::ranges::find(stored, idOf(next), idOf);
  const bool isKnown = former != stored.end();
  if (isKnown && !continuesSolvaOrder(next, *former)) return &*former;
  const bool isSentNow = !isKnown || (next.requestAttempted && !former->requestAttempted);
  return isSentNow ? findReusableSolvaOrder(stored, next.intent) : nullptr;
}

static const OwnerDocument<SolvaStoredOrder>::Rules rules{
    .idOf = &idOf,
    .madeAt = [](const SolvaStoredOrder &order) { return order.intent.createdAt; },
    .check = &checkSolvaOrder,
    .rivalOf = &rivalOf,
    .isOver = [](const SolvaStoredOrder &order) { return order.isOver(); }};

SolvaOrderHistoryStore::SolvaOrderHistoryStore(LocalSecretStore &secrets)
    : m_accounts(secrets, "tarsil_solva_orders_v1", rules),
      m_memberships(secrets, "tarsil_solva_emby_orders_v1", rules),
      m_simCards(secrets, "tarsil_solva_phone_orders_v1", rules) {}

SolvaOrderHistoryStore::List &SolvaOrderHistoryStore::listOf(int productType) {
  return productType == solvaMembership ? m_memberships : productType == solvaSimCard ? m_simCards : m_accounts;
}

QCoro::Task<QList<SolvaStoredOrder>> SolvaOrderHistoryStore::load(QString owner, int productType) {
  return listOf(productType).load(owner);
}

QCoro::Task<SolvaStoredOrder> SolvaOrderHistoryStore::latest(QString owner, SolvaStoredOrder order) {
  return listOf(order.intent.productType).latest(owner, order);
}

QCoro::Task<> SolvaOrderHistoryStore::save(QString owner, SolvaStoredOrder order) {
  return listOf(order.intent.productType).save(owner, order);
}
