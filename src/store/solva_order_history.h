#pragma once

#include "owner_document.h"
#include "solva_stored_order.h"

// All that an account bought in the partner's store on this computer. Memberships and SIM cards have lists of their
// own.
class SolvaOrderHistoryStore {
 public:
  using Conflict = OwnerDocumentConflict<SolvaStoredOrder>;

  explicit SolvaOrderHistoryStore(LocalSecretStore &secrets);

  // The list in which orders of this type stand.
  QCoro::Task<QList<SolvaStoredOrder>> load(QString owner, int productType);
  QCoro::Task<SolvaStoredOrder> latest(QString owner, SolvaStoredOrder order);
  // What is known of an order is never lost, and none stands beside an open one for the same purchase: that throws the
  // stored one as a Conflict.
  QCoro::Task<> save(QString owner, SolvaStoredOrder order);

 private:
  using List = OwnerDocument<SolvaStoredOrder>;
  List &listOf(int productType);

  List m_accounts;
  List m_memberships;
  List m_simCards;
};
