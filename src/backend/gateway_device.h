#pragma once

#include <map>

#include "clock.h"
#include "crypto.h"
#include "gateway_settings.h"
#include "local_secret_store.h"
#include "record.h"
#include "serial_task_queue.h"
#include "shared_task.h"

// What the gateway gave an account on this device when it was registered.
struct GatewayDeviceRecord {
  QString deviceId;
  qint64 expiresAt = 0;  // Unix seconds
  QString keyId;         // the gateway's key then
  QString gateway;       // where it was registered
  int revision = 0;      // of the account's records when it was read; isn't stored
  static PlainFields fields();
  bool operator==(const GatewayDeviceRecord &) const;
};

// Whose account has signed out, while the gateway still counts it.
struct LeftDevice {
  QString deviceId;
  QString host;
  static PlainFields fields();
  bool operator==(const LeftDevice &) const;
};

// This installation as the gateway knows it: one key for all accounts, and each account's record. Both lie in the
// secret store alone.
//
// A record is asked for over the network, and the account may sign out or in meanwhile. Whoever changes one therefore
// takes a claim before he asks, and the latest claim wins:
//
//   const int claim = m_device.claimDeviceRecord(token);
//   const Json reply = co_await …;
//   co_await m_device.storeDeviceRecord(token, recordOf(reply), claim);
class GatewayDevice {
 public:
  explicit GatewayDevice(LocalSecretStore &secrets, Clock now = &std::chrono::system_clock::now)
      : m_secrets(secrets), m_now(std::move(now)) {}

  // The private key with which the device signs. It is made at the first call.
  QCoro::Task<SecretBytes> loadDeviceSeed();

  // None if the account has no record, or one that this gateway no longer takes.
  QCoro::Task<std::optional<GatewayDeviceRecord>> readDeviceRecord(QString accountToken, SecureGatewaySettings settings,
                                                                   QUrl gateway);

  int claimDeviceRecord(const QString &accountToken);
  // Gives the record as it is stored. Throws SubscriptionV2Exception "credential_superseded" after a newer claim.
  QCoro::Task<GatewayDeviceRecord> storeDeviceRecord(QString accountToken, GatewayDeviceRecord record, int claim);
  // Tells whether it did: not after a newer claim, or if the record was replaced since that revision.
  QCoro::Task<bool> discardDeviceRecord(QString accountToken, int claimOrRevision);
  // The account gets another token. To the gateway the device is the same.
  QCoro::Task<> copyDeviceRecord(QString formerToken, QString token);

  // The account's record goes. What the gateway has to be told is kept until it was.
  QCoro::Task<> leaveAccount(QString accountToken, QUrl host);
  QCoro::Task<QList<LeftDevice>> leftDevices();
  QCoro::Task<> forgetLeftDevice(QString deviceId);  // it is revoked, or in use again

 private:
  QCoro::Task<SecretBytes> readOrMakeSeed(Wanted wanted);
  QCoro::Task<> changeLeftDevices(std::function<void(QList<LeftDevice> &)> change);
  QCoro::Task<> changeLeftDevicesNow(std::function<void(QList<LeftDevice> &)> change);

  LocalSecretStore &m_secrets;
  Clock m_now;
  SharedTask<SecretBytes> m_key;
  SerialTaskQueue m_leftDevices;
  std::map<QString, int> m_revisions;  // by credential key; those of earlier runs don't matter
};

// The name under which an account's record is stored.
QString gatewayCredentialKey(const QString &accountToken);
