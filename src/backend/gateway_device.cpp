#include "gateway_device.h"

#include <system_error>

#include "account_keys.h"
#include "failures.h"

static const QString deviceKeyName = "subscription_v2.device_seed";
static const QString leftDevicesName = "subscription_v2.left_devices";
constexpr qint64 shortestRestOfLife = 30;  // seconds

PlainFields GatewayDeviceRecord::fields() {
  static const auto list = plainFields(Field{"deviceId", &GatewayDeviceRecord::deviceId}.key("device_id").required(),
                                       Field{"expiresAt", &GatewayDeviceRecord::expiresAt}.key("expires_at").required(),
                                       Field{"keyId", &GatewayDeviceRecord::keyId}.key("key_id").required(),
                                       Field{"gateway", &GatewayDeviceRecord::gateway}.required());
  return list;
}

bool GatewayDeviceRecord::operator==(const GatewayDeviceRecord &) const = default;

PlainFields LeftDevice::fields() {
  static const auto list = plainFields(Field{"deviceId", &LeftDevice::deviceId}.key("device_id").required(),
                                       Field{"host", &LeftDevice::host}.required());
  return list;
}

bool LeftDevice::operator==(const LeftDevice &) const = default;

QString gatewayCredentialKey(const QString &accountToken) {
  return "subscription_v2.credential." + sha256Hex(accountToken);
}

static bool isValidAt(const GatewayDeviceRecord &record, const QUrl &gateway, const SecureGatewaySettings &settings,
                      std::chrono::system_clock::time_point now) {
  // The operator's hosts know the same devices, also those that registered at a host that is gone.
  const bool isKnownHere =
      settings.trustedGateways.contains(gateway) || (!settings.hostsPinned && gateway == QUrl(record.gateway));
  const qint64 seconds = std::chrono::floor<std::chrono::seconds>(now.time_since_epoch()).count();
  return record.keyId == settings.keyId && isKnownHere && record.expiresAt > seconds + shortestRestOfLife;
}

QCoro::Task<SecretBytes> GatewayDevice::loadDeviceSeed() {
  return m_key.run([this](Wanted wanted) { return readOrMakeSeed(wanted); });
}

QCoro::Task<SecretBytes> GatewayDevice::readOrMakeSeed(Wanted wanted) {
  try {
    if (const auto text = co_await whileWanted(wanted, m_secrets.read(deviceKeyName))) {
      SecretBytes key(decodeBase64UrlStrict(text->toUtf8()));
      if (key.size() == 32) co_return key;
    }
  } catch (const std::system_error &) {
    throw;  // it may be readable next time
  } catch (const std::exception &) {
    // It is lost. The device will be registered again under another key.
  }
  SecretBytes key(randomBytes(32));
  co_await m_secrets.write(deviceKeyName, QString::fromLatin1(base64UrlNoPad(key)));
  co_return key;
}

QCoro::Task<std::optional<GatewayDeviceRecord>> GatewayDevice::readDeviceRecord(QString accountToken,
                                                                                SecureGatewaySettings settings,
                                                                                QUrl gateway) {
  const QString name = gatewayCredentialKey(accountToken);
  const int revision = m_revisions[name];
  const Clock now = m_now;
  try {
    const auto text = co_await m_secrets.read(name);
    if (!text) co_return std::nullopt;
    auto record = fromJson<GatewayDeviceRecord>(parseJson(text->toUtf8()));
    record.revision = revision;
    if (isValidAt(record, gateway, settings, now())) co_return record;
  } catch (const std::exception &) {
    // One that can't be read is as good as none.
  }
  co_return std::nullopt;
}

int GatewayDevice::claimDeviceRecord(const QString &accountToken) {
  return ++m_revisions[gatewayCredentialKey(accountToken)];
}

// The secret store keeps the order of its calls, so the test of the claim holds for what follows it at once.
QCoro::Task<GatewayDeviceRecord> GatewayDevice::storeDeviceRecord(QString accountToken, GatewayDeviceRecord record,
                                                                  int claim) {
  const QString name = gatewayCredentialKey(accountToken);
  if (m_revisions[name] != claim) throw SubscriptionV2Exception("credential_superseded");
  record.revision = ++m_revisions[name];
  co_await m_secrets.write(name, QString::fromUtf8(dumpJson(record)));
  co_return record;
}

QCoro::Task<bool> GatewayDevice::discardDeviceRecord(QString accountToken, int claimOrRevision) {
  const QString name = gatewayCredentialKey(accountToken);
  if (m_revisions[name] != claimOrRevision) co_return false;
  ++m_revisions[name];
  co_await m_secrets.remove(name);
  co_return true;
}

QCoro::Task<> GatewayDevice::copyDeviceRecord(QString formerToken, QString token) {
  const auto record = co_await m_secrets.read(gatewayCredentialKey(formerToken));
  if (!record) co_return;
  claimDeviceRecord(token);
  co_await m_secrets.write(gatewayCredentialKey(token), *record);
}

QCoro::Task<> GatewayDevice::leaveAccount(QString accountToken, QUrl host) {
  const int claim = claimDeviceRecord(accountToken);
  const auto text = co_await outcomeOf(m_secrets.read(gatewayCredentialKey(accountToken)));
  const auto noted = co_await outcomeOf(changeLeftDevices([=](QList<LeftDevice> &devices) {
    if (!text.value || !*text.value) return;
    const auto record = fromJson<GatewayDeviceRecord>(parseJson((*text.value)->toUtf8()));
    devices.append({record.deviceId, host.toString(QUrl::RemoveUserInfo | QUrl::RemovePath | QUrl::RemoveQuery)});
  }));
  co_await discardDeviceRecord(accountToken, claim);
  noted.get();
}

QCoro::Task<QList<LeftDevice>> GatewayDevice::leftDevices() {
  const auto text = co_await outcomeOf(m_secrets.read(leftDevicesName));
  if (!text.value || !*text.value) co_return {};
  try {
    co_return fromJson<QList<LeftDevice>>(parseJson((*text.value)->toUtf8()));
  } catch (const std::exception &) {
    co_return {};
  }
}

QCoro::Task<> GatewayDevice::forgetLeftDevice(QString deviceId) {
  return changeLeftDevices([=](QList<LeftDevice> &devices) {
    devices.removeIf([&](const LeftDevice &device) { return device.deviceId == deviceId; });
  });
}

QCoro::Task<> GatewayDevice::changeLeftDevices(std::function<void(QList<LeftDevice> &)> change) {
  return m_leftDevices.run([=, this] { return changeLeftDevicesNow(change); });
}

QCoro::Task<> GatewayDevice::changeLeftDevicesNow(std::function<void(QList<LeftDevice> &)> change) {
  const QList<LeftDevice> former = co_await leftDevices();
  QList<LeftDevice> devices = former;
  change(devices);
  if (devices == former) co_return;
  if (devices.isEmpty())
    co_await m_secrets.remove(leftDevicesName);
  else
    co_await m_secrets.write(leftDevicesName, QString::fromUtf8(dumpJson(devices)));
}
