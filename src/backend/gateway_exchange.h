#pragma once

#include "api_executor.h"
#include "gateway_protocol.h"

// One gateway, as an operation speaks with it.
struct GatewayHost {
  HttpClient &http;
  SecureGatewaySettings settings;
  QUrl url;
  SecretBytes deviceKey;
  Clock now;
  TimeBudget budget;
  Wanted stillWanted;  // asked after each wait, and false once the client is gone
  Json eventFields;    // stand in each event
};

// Signs and seals what is asked, sends it once, and gives the data of the answer. Throws SubscriptionV2Exception, which
// has a network failure if the gateway couldn't be reached, and TimedOut when the budget is used up.
//
//   const Json data = co_await askGateway(host, "issue_ticket", {{"device_id", id}});
QCoro::Task<Json> askGateway(GatewayHost host, QString operation, Json members);

// How a device introduces itself to a gateway that doesn't know it yet.
Json describeDevice(const QByteArray &deviceKey);
