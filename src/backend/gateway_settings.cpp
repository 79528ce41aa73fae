/*
 * Reads the gateway's section of the remote configuration and works out which gateways may be
 * asked for an account. parse takes a section that is switched on only if the path, the key id and
 * both keys fit, and turns the configured hosts into trustedGateways. gatewayTargetSet later puts
 * these and the account's own host in order for one endpoint.
 */
#include "gateway_settings.h"

#include "crypto.h"
#include "endpoint.h"
#include "failures.h"

// A member of another type reads like a missing one, and parse then refuses the section.
static std::string textOf(const Json &section, const char *key) {
  const Json value = section.value(key, Json());
  return value.is_string() ? value.get<std::string>() : std::string();
}

static bool isGatewayPath(const QString &text) {
  const QUrl path(text);
  // QUrl also calls "//other/api/v2/x" relative, since it has no scheme. The host is therefore
  // checked too, or the path could lead to another host.
  return path.isValid() && path.isRelative() && path.path().startsWith("/api/v2/") && path.host().isEmpty() &&
         !path.hasQuery() && !path.hasFragment();
}

std::optional<SecureGatewaySettings> SecureGatewaySettings::parse(const Json &payload, const QString &label) {
  if (!payload.is_object()) return {};
  // "subscription_v2" is read only if "subscriptionV2" is missing.
  const Json section = payload.value("subscriptionV2", payload.value("subscription_v2", Json()));
  if (!section.is_object() || section.value("enabled", Json()) != true) return {};

  // "hosts" pins by being there, whatever it holds.
  SecureGatewaySettings settings{
      .label = label,
      .gatewayPath = QString::fromStdString(textOf(section, "gatewayPath")).trimmed(),
      .keyId = QString::fromStdString(textOf(section, "keyId")).trimmed(),
      .serverEncryptionPublicKey = decodeBase64UrlStrict(textOf(section, "serverEncryptionPublicKey")),
      .serverSigningPublicKey = decodeBase64UrlStrict(textOf(section, "serverSigningPublicKey")),
      .hostsPinned = payload.contains("hosts")};
  if (!isGatewayPath(settings.gatewayPath) || settings.keyId.isEmpty() ||
      settings.serverEncryptionPublicKey.size() != 32 || settings.serverSigningPublicKey.size() != 32)
    throw FormatError("Invalid subscription V2 configuration");
  for (const QUrl &endpoint : distinctEndpoints(parseHostLists(payload)))
    settings.trustedGateways.append(gatewayUrlFor(endpoint, settings));
  return settings;
}

QUrl gatewayUrlFor(const QUrl &endpoint, const SecureGatewaySettings &settings) {
  return movedTo(endpoint, QUrl(settings.gatewayPath));
}

QList<QUrl> gatewayTargetSet(const QUrl &accountEndpoint, const SecureGatewaySettings &settings) {
  const auto endpoint = parseEndpointAddress(accountEndpoint.toString(QUrl::FullyEncoded));
  if (!endpoint || !endpoint->userInfo().isEmpty()) throw SubscriptionV2Exception("untrusted_gateway");
  const QUrl own = gatewayUrlFor(*endpoint, settings);
  QList<QUrl> gateways = settings.trustedGateways;
  // With pinned hosts the own gateway goes to the front only if it is among them; otherwise it
  // isn't asked at all.
  if (!settings.hostsPinned || gateways.contains(own)) gateways.prepend(own);
  // What was safe in transit stays so, also on another host.
  if (own.scheme() == "https") gateways.removeIf([](const QUrl &gateway) { return gateway.scheme() != "https"; });
  // This happens, for instance, when an https account has pinned hosts that are all http.
  if (gateways.isEmpty()) throw SubscriptionV2Exception("untrusted_gateway");
  return distinctEndpoints(gateways);
}
