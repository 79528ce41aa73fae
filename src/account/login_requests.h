#pragma once

#include "endpoint_store.h"
#include "saved_login.h"
#include "subscription_summary.h"

// Makes a session: of a password, or of what a former session left. Throws XboardAuthException, and SupersededRequest
// as soon as nobody wants to get in any more.
class LoginRequests {
 public:
  LoginRequests(XboardApiClient &api, SecureGatewayClient &gateway, Preferences &preferences)
      : m_api(api), m_gateway(gateway), m_summary(api, gateway), m_lastHost(preferences) {}

  // The device signs the login, unless the account isn't admitted to the gateway yet.
  QCoro::Task<SignedInSession> login(QString email, QString password, Wanted stillWanted);
  QCoro::Task<SignedInSession> restoreSession(SavedSession saved, Wanted stillWanted);

 private:
  struct Terms {
    Wanted stillWanted;
    TimeBudget budget = TimeBudget();  // for all requests together
  };

  QCoro::Task<std::optional<SignedInSession>> loginThroughGateway(QUrl host, LoginPrefill login, Terms terms);
  QCoro::Task<SignedInSession> loginPlainly(QUrl host, LoginPrefill login, Terms terms);
  QCoro::Task<> refuseEndedSession(SignedInSession session, Terms terms);
  QCoro::Task<SignedInSession> withSubscription(SignedInSession session, Terms terms);
  QCoro::Task<AccountSubscription> fetchSubscription(SignedInSession session, Terms terms);

  XboardApiClient &m_api;
  SecureGatewayClient &m_gateway;
  SubscriptionSummary m_summary;
  ApiEndpointStore m_lastHost;
};
