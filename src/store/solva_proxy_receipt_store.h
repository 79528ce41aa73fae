#pragma once

#include "owner_document.h"
#include "solva_proxy_receipt.h"

// The IP services that an account ordered on this computer. What is known of an order is never lost, and none stands
// beside an open one for the same purchase: saving it throws the stored one as a conflict.
class SolvaProxyReceiptStore : public OwnerDocument<SolvaProxyReceipt> {
 public:
  explicit SolvaProxyReceiptStore(LocalSecretStore &secrets);
};
