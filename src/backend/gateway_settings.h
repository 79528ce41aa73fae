#pragma once

#include <QUrl>
#include <optional>

#include "json.h"

// Where the operator's secure gateway is, and the keys by which it is known: a section of the remote configuration.
struct SecureGatewaySettings {
  QString label;  // of the protocol; both sides know it from elsewhere
  QString gatewayPath;
  QString keyId;
  QByteArray serverEncryptionPublicKey;  // X25519
  QByteArray serverSigningPublicKey;     // Ed25519
  QList<QUrl> trustedGateways;
  bool hostsPinned = false;  // no others may be asked

  // None if the gateway is switched off. Throws FormatError for a section that can't be right.
  static std::optional<SecureGatewaySettings> parse(const Json &payload, const QString &label);
};

// The gateway on the host of an endpoint.
QUrl gatewayUrlFor(const QUrl &endpoint, const SecureGatewaySettings &settings);

// The gateways that serve the account at this endpoint: its own first, unless the operator has given that host up.
// Throws SubscriptionV2Exception if there is none to be trusted.
QList<QUrl> gatewayTargetSet(const QUrl &accountEndpoint, const SecureGatewaySettings &settings);
