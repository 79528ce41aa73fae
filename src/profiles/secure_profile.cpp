#include "secure_profile.h"

#include "account_keys.h"
#include "endpoint.h"
#include "gateway_errors.h"
#include "worker.h"

struct SecureProfiles::Fetch {
  SecureProfileRequest request;
  GatewayRoute route;
  Wanted isSameAccount;
  Wanted wanted;
  TimeBudget budget = TimeBudget();
};

static bool hasCode(const std::exception_ptr &failure, const QString &code) {
  return failure && gatewayErrorCode(failure) == code;
}

static QCoro::Task<GatewayDeviceRecord> registerAt(GatewayHost host, QString accountToken) {
  Json members = describeDevice(host.deviceKey);
  members["user_token"] = accountToken;
  const Json data = co_await askGateway(host, "register_device", members);
  co_return GatewayDeviceRecord{.deviceId = QString::fromStdString(requireNonEmptyStringField(data, "device_id")),
                                .expiresAt = requireIntField(data, "expires_at"),
                                .keyId = host.settings.keyId,
                                .gateway = host.url.toString(QUrl::FullyEncoded)};
}

static QCoro::Task<std::string> issueTicket(GatewayHost host, Json device) {
  const Json data = co_await askGateway(host, "issue_ticket", device);
  co_return requireNonEmptyStringField(data, "ticket");
}

static QCoro::Task<QByteArray> redeemTicket(GatewayHost host, Json device, std::string ticket) {
  device["ticket"] = ticket;
  const auto data = std::make_shared<const Json>(co_await askGateway(host, "redeem_ticket", device));
  if (requireNonEmptyStringField(*data, "content_encoding") != "base64url")
    throw SubscriptionV2Exception("unsupported_content_encoding");
  const auto decode = [=] { return decodeBase64UrlStrict(requireNonEmptyStringField(*data, "profile")); };
  const QByteArray document = co_await onWorker(decode);
  if (document.isEmpty()) throw SubscriptionV2Exception("empty_profile");
  co_return document;
}

// Both at one gateway: another one begins with a ticket of its own.
static QCoro::Task<QByteArray> redeemAt(GatewayHost host, QString deviceId) {
  const Json device{{"device_id", deviceId}};
  const auto issue = [&] { return issueTicket(host, device); };
  const std::string ticket = co_await trackGatewayStage("issue_ticket", issue);
  const auto redeem = [&] { return redeemTicket(host, device, ticket); };
  co_return co_await trackGatewayStage("redeem_ticket", redeem, &QByteArray::size);
}

QCoro::Task<std::optional<SecureProfile>> SecureProfiles::fetchSecureProfile(SecureProfileRequest request) {
  throwIfUnwanted(request.stillWanted);
  const Wanted isSameAccount = m_gateway.whileSignedInAsNow();
  const auto load = [&] { return m_gateway.loadRoute(request.accountEndpoint); };
  const GatewayRoute route = co_await whileWanted(m_exists, trackGatewayStage("profile_config_read", load));

  std::erase_if(m_fetches, [](const auto &fetch) { return !fetch.second.isRunning(); });
  // The operator's hosts know the same devices; but who began with https doesn't join a fetch that may do without.
  const QUrl gateway = route.gateways.first();
  const QString where = route.settings.trustedGateways.contains(gateway) ? gateway.scheme() : endpointKey(gateway);
  const QString what = QStringList{gatewayCredentialKey(request.accountToken), where, route.settings.keyId,
                                   request.allowTokenRegistration ? "may register" : ""}
                           .join(u' ');
  const auto obtain = [=, this](Wanted wanted) { return this->obtain({request, route, isSameAccount, wanted}); };
  co_return co_await m_fetches[what].run(obtain, request.stillWanted, request.forceRefresh);
}

QCoro::Task<std::optional<SecureProfile>> SecureProfiles::obtain(Fetch fetch) {
  const auto profile = co_await outcomeOf(redeemOrRegister(fetch));
  if (hasCode(profile.failure, "not_in_gray_allowlist")) co_return std::nullopt;
  co_return profile.get();
}

QCoro::Task<SecureProfile> SecureProfiles::redeemOrRegister(Fetch fetch) {
  const QString token = fetch.request.accountToken;
  const GatewayRoute &route = fetch.route;
  const auto read = [&] { return m_device.readDeviceRecord(token, route.settings, route.gateways.first()); };
  auto record = co_await whileWanted(fetch.wanted, trackGatewayStage("profile_credential_read", read));
  const bool mayRegister = fetch.request.allowTokenRegistration;
  if (!record && !mayRegister) throw SubscriptionV2Exception("device_not_registered");

  bool hasRegistered = !record;
  if (!record) record = co_await registerDevice(fetch);
  auto document = co_await outcomeOf(redeem(fetch, record->deviceId));
  if (hasCode(document.failure, "device_not_registered")) {
    // The gateway forgot the device, and so do we, unless somebody has registered it anew.
    throwIfUnwanted(fetch.wanted);
    const bool removed = co_await whileWanted(fetch.wanted, m_device.discardDeviceRecord(token, record->revision));
    if (!mayRegister) document.get();
    if (!removed) throw SubscriptionV2Exception("credential_superseded");
    hasRegistered = true;
    record = co_await registerDevice(fetch);
    document = co_await outcomeOf(redeem(fetch, record->deviceId));
  }
  const QString sourceId = "tarsil-v2://" + route.settings.keyId + u'/' + sha256Hex(token).left(24);
  co_return {.content = document.get(), .sourceId = sourceId, .deviceRegistered = hasRegistered};
}

// The record is stored also if nobody waits any more: the gateway admits few devices, and has counted this one.
QCoro::Task<GatewayDeviceRecord> SecureProfiles::registerDevice(Fetch fetch) {
  if (!fetch.isSameAccount()) throw SubscriptionV2Exception("credential_superseded");
  const QString token = fetch.request.accountToken;
  const int claim = m_device.claimDeviceRecord(token);
  const auto ask = [=](GatewayHost host) { return registerAt(host, token); };
  const auto registration = [&] {
    return m_gateway.run<GatewayDeviceRecord>({fetch.route, singleAttempt, {}, fetch.budget}, ask);
  };
  const auto record = co_await whileWanted(m_exists, trackGatewayStage("device_registration", registration));
  co_return co_await whileWanted(fetch.wanted, m_device.storeDeviceRecord(token, record, claim));
}

QCoro::Task<QByteArray> SecureProfiles::redeem(Fetch fetch, QString deviceId) {
  const auto steps = [=](GatewayHost host) { return redeemAt(host, deviceId); };
  return m_gateway.run<QByteArray>({fetch.route, readOnly, fetch.wanted, fetch.budget}, steps);
}
