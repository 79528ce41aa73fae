#pragma once

#include "clock.h"
#include "crypto.h"
#include "gateway_settings.h"

// How a device and the operator's gateway write to each other. The device signs what it asks for and seals it for the
// gateway alone; the gateway's answer is signed, sealed, and good for this one request. A host in between learns
// nothing and changes nothing.
//
//   const SealedRequest request = sealRequest(signRequest(newGatewayBody("get_nodes", members, now), key), settings);
//   const GatewayAnswer answer = openResponse(reply, request, settings);

// What is asked, with the time and a number by which the gateway notices when somebody plays it back.
Json newGatewayBody(const QString &operation, const Json &members, std::chrono::system_clock::time_point now);

// The body with the device's signature over all of it.
Json signRequest(Json body, const QByteArray &deviceKey);

struct SealedRequest {
  Json envelope;
  QString id;
  SecretBytes sharedSecret;  // opens the answer
};
SealedRequest sealRequest(const Json &signedBody, const SecureGatewaySettings &settings);

struct GatewayAnswer {
  Json data;
  qsizetype size = 0;  // of the text that was sealed
};
// Throws SubscriptionV2Exception: with a code of its own for each way in which the answer isn't the gateway's to this
// request, whole and unchanged, and with the gateway's code if it refused.
GatewayAnswer openResponse(Json envelope, const SealedRequest &request, const SecureGatewaySettings &settings);

// The key of one direction, "request" or "response", of one exchange.
SecretBytes deriveGatewayKey(const QByteArray &sharedSecret, const SecureGatewaySettings &settings,
                             const QString &direction, const QString &requestId);

// The one way to write a value that is signed or hashed: keys in the order of their UTF-16 units at every depth.
QByteArray canonicalJson(Json value);

// Members of an answer. Throw SubscriptionV2Exception "invalid_" and the member's name.
const std::string &requireNonEmptyStringField(const Json &data, const char *key);
qint64 requireIntField(const Json &data, const char *key);
