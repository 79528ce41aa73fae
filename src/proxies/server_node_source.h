#pragma once

#include "account_api.h"
#include "gateway_client.h"

// The nodes of a reply whose "data" is their list. Throws XboardAuthException for a reply without such a list, and with
// `strict` for an entry that is no node; else those are left out.
QList<ServerNode> parseServerNodeList(const QUrl &endpoint, const Json &reply, bool strict = false);

// Asks the operator for his nodes: the account API, or the gateway for an account whose device signed the login.
class ServerNodeSource {
 public:
  ServerNodeSource(XboardApiClient &api, SecureGatewayClient &gateway) : m_api(api), m_gateway(gateway) {}

  // Throws XboardAuthException, or whatever kept the request from being sent.
  QCoro::Task<QList<ServerNode>> fetchServerNodes(std::shared_ptr<const SignedInSession> session, Wanted stillWanted);

 private:
  XboardApiClient &m_api;
  SecureGatewayClient &m_gateway;
};
