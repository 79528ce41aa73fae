#pragma once

#include "gateway_client.h"

// The document of a subscription that the gateway hands to registered devices alone.
struct SecureProfile {
  QByteArray content;
  QString sourceId;  // the same for every fetch of the account; a text, which QUrl would change
  bool deviceRegistered = false;
};

struct SecureProfileRequest {
  QUrl accountEndpoint;
  QString accountToken;
  // Whether the account's token suffices to register the device. Otherwise it must have signed the login.
  bool allowTokenRegistration = true;
  Wanted stillWanted = {};
  bool forceRefresh = false;  // a fetch that runs already isn't recent enough
};

// Fetches such documents, and registers the device where that is needed. Who asks for the same joins a running fetch.
class SecureProfiles {
 public:
  SecureProfiles(SecureGatewayClient &gateway, GatewayDevice &device) : m_gateway(gateway), m_device(device) {}

  // None if the account isn't admitted to the gateway: its subscription has a plain address.
  QCoro::Task<std::optional<SecureProfile>> fetchSecureProfile(SecureProfileRequest request);

 private:
  struct Fetch;

  QCoro::Task<std::optional<SecureProfile>> obtain(Fetch fetch);
  QCoro::Task<SecureProfile> redeemOrRegister(Fetch fetch);
  QCoro::Task<GatewayDeviceRecord> registerDevice(Fetch fetch);
  QCoro::Task<QByteArray> redeem(Fetch fetch, QString deviceId);

  SecureGatewayClient &m_gateway;
  GatewayDevice &m_device;
  std::map<QString, SharedTask<std::optional<SecureProfile>>> m_fetches;
  Existence m_exists;
};
