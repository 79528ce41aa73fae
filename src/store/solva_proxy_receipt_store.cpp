#include "solva_proxy_receipt_store.h"

#include "solva_order_rules.h"

SolvaProxyReceiptStore::SolvaProxyReceiptStore(LocalSecretStore &secrets)
    : OwnerDocument(secrets, "tarsil_solva_proxy_v1", solvaOrderRules<SolvaProxyIntent>()) {}
