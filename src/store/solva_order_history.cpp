#include "solva_order_history.h"

#include "solva_order_rules.h"
#include "solva_product.h"

SolvaOrderHistoryStore::SolvaOrderHistoryStore(LocalSecretStore &secrets)
    : m_accounts(secrets, "tarsil_solva_orders_v1", solvaOrderRules<SolvaCheckoutIntent>()),
      m_memberships(secrets, "tarsil_solva_emby_orders_v1", solvaOrderRules<SolvaCheckoutIntent>()),
      m_simCards(secrets, "tarsil_solva_phone_orders_v1", solvaOrderRules<SolvaCheckoutIntent>()) {}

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
