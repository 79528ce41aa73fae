/*
 * Signs this device in at a gateway, and revokes the devices whose accounts have signed out.
 * Sign-in and sign-out each begin a new turn in m_signIns and put it into m_signedInAsNow, which
 * makes work of an earlier turn unwanted at its next check. Signing out first notes the device as
 * left and then asks the gateway, so a revocation that fails can be taken up again from the list.
 */
#include <QScopeGuard>

#include "failure_as.h"
#include "gateway_client.h"
#include "gateway_errors.h"

namespace {

// The login goes to the caller, the record into the device's store.
struct Answer {
  SecureLoginResult login;
  GatewayDeviceRecord record;
};

QCoro::Task<Answer> signInAt(GatewayHost host, QString email, QString password) {
  Json members = describeDevice(host.deviceKey);
  // Spaces around the address are dropped, but the password goes as it was typed, since they may
  // belong to it.
  members.update({{"email", email.trimmed()}, {"password", password}});
  Json data = co_await askGateway(host, "login_device", members);
  // This reads from data, so the fields have to be taken before data is moved into the reply
  // below.
  const auto text = [&](const char *key) { return QString::fromStdString(requireNonEmptyStringField(data, key)); };
  Answer answer{.login = {.endpoint = host.url, .token = text("token"), .authData = text("auth_data")},
                .record = {.deviceId = text("device_id"),
                           .expiresAt = requireIntField(data, "device_expires_at"),
                           .keyId = host.settings.keyId,
                           .gateway = host.url.toString(QUrl::FullyEncoded)}};
  if (!data.value("subscription", Json()).is_object()) throw SubscriptionV2Exception("invalid_subscription");
  const Json isAdmin = data.value("is_admin", Json());
  // Both true and 1 are understood; a missing member or another value means no administrator.
  answer.login.isAdmin = isAdmin == true || isAdmin == 1;
  answer.login.reply = std::move(data);
  co_return answer;
}

}  // namespace

QCoro::Task<std::optional<SecureLoginResult>> SecureGatewayClient::loginDevice(QUrl accountEndpoint, QString email,
                                                                               QString password, TimeBudget budget) {
  const Wanted wanted = m_signedInAsNow = m_signIns.begin();
  m_isSigningIn = true;
  // Runs on each way out, also after an exception. If a newer turn has begun, the flag is no
  // longer this sign-in's to clear.
  const auto signedIn = qScopeGuard([=, this] {
    if (wanted()) m_isSigningIn = false;
  });
  const auto load = [&] { return loadRoute(accountEndpoint); };
  const GatewayRoute route = co_await whileWanted(wanted, trackGatewayStage("login_config_read", load));
  const auto readKey = [&] { return m_device.loadDeviceSeed(); };
  // The key isn't used here. Loading it makes one if needed, and a failing store is reported as a
  // stage of its own before the password is sent.
  co_await whileWanted(wanted, trackGatewayStage("login_credential_read", readKey));

  const auto signIn = [=](GatewayHost host) { return signInAt(host, email, password); };
  const auto answer =
      co_await whileWanted(wanted, outcomeOf(run<Answer>({route, preSendOnly, wanted, budget}, signIn)));
  // This refusal is no error for the caller, who gets no result. Other failures are thrown by get
  // in the next line.
  if (answer.failure && gatewayErrorCode(answer.failure) == "not_in_gray_allowlist") co_return std::nullopt;
  const auto &[login, record] = answer.get();
  // The claim can't be taken earlier, since the token comes with the answer. The wait isn't bound
  // to wanted, so a newer sign-in doesn't keep the record from being stored.
  co_await m_device.storeDeviceRecord(login.token, record, m_device.claimDeviceRecord(login.token));
  // The gateway may have given an id that is still on the list of left devices. If it stayed
  // there, revokeLeftDevices would revoke the device in use.
  co_await whileWanted(wanted, m_device.forgetLeftDevice(record.deviceId));
  co_return login;
}

QCoro::Task<> SecureGatewayClient::revokeDeviceCredential(QUrl accountEndpoint, QString accountToken) {
  m_signedInAsNow = m_signIns.begin();
  // A sign-in that was overtaken leaves the flag alone, so it is cleared here.
  m_isSigningIn = false;
  co_await whileWanted(m_exists, m_device.leaveAccount(accountToken, accountEndpoint));
  co_await revokeLeftDevices();
}

// A gateway that refuses for another reason doesn't know the device any more.
static bool mayStillBeCounted(const std::exception_ptr &failure) {
  static const QStringList passing{"gateway_unavailable", "temporary_unavailable", "rate_limited", "request_expired"};
  // A failure of another type, such as TimedOut, says nothing about the device, so it stays on the
  // list. "device_not_registered" settles it.
  return failure && (!failureAs<SubscriptionV2Exception>(failure) || passing.contains(gatewayErrorCode(failure)));
}

// A sign-in on this device may bring one of them into use again, and ends this.
QCoro::Task<> SecureGatewayClient::revokeLeftDevices() {
  // The present turn is copied, so a later sign-in or sign-out can't bring this run back to life.
  const Wanted wanted = [exists = Wanted(m_exists), present = m_signedInAsNow] { return exists() && present(); };
  if (m_isSigningIn) co_return;
  const auto devices = co_await whileWanted(wanted, m_device.leftDevices());
  for (const LeftDevice &device : devices) {
    const auto revoked = co_await whileWanted(wanted, outcomeOf(revoke(device, wanted)));
    // get throws the failure, which ends the loop: this device and those after it stay on the
    // list.
    if (mayStillBeCounted(revoked.failure)) revoked.get();
    co_await whileWanted(wanted, m_device.forgetLeftDevice(device.deviceId));
  }
}

QCoro::Task<Json> SecureGatewayClient::revoke(LeftDevice device, Wanted wanted) {
  const GatewayRoute route = co_await whileWanted(wanted, loadRoute(QUrl(device.host)));
  const auto ask = [=](GatewayHost host) {
    return askGateway(host, "revoke_device", {{"device_id", device.deviceId}});
  };
  co_return co_await run<Json>({route, singleAttempt, wanted}, ask);
}
