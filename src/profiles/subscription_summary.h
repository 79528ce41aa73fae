#pragma once

#include "account_api.h"
#include "gateway_client.h"

// How every answer about a subscription is read, also that to a sign-in. Throws XboardAuthException.
AccountSubscription parseSubscriptionSummary(const QUrl &endpoint, const Json &response);

// Asks once: the account API, or the gateway for an account whose device signed the login.
class SubscriptionSummary {
 public:
  SubscriptionSummary(XboardApiClient &api, SecureGatewayClient &gateway) : m_api(api), m_gateway(gateway) {}

  // Throws XboardAuthException, or whatever kept the request from being sent.
  QCoro::Task<AccountSubscription> load(std::shared_ptr<const SignedInSession> session, Wanted stillWanted,
                                        TimeBudget budget = TimeBudget(), RetryPolicy retry = readOnly);

 private:
  XboardApiClient &m_api;
  SecureGatewayClient &m_gateway;
};
