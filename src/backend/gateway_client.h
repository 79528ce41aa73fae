#pragma once

#include "gateway_device.h"
#include "gateway_exchange.h"

class AppController;
struct SignedInSession;

// The gateways that may be asked for an account, its own host's first.
struct GatewayRoute {
  SecureGatewaySettings settings;
  QList<QUrl> gateways;
};

struct GatewayOperation {
  GatewayRoute route;
  RetryPolicy retry = singleAttempt;
  Wanted stillWanted = {};
  TimeBudget budget = TimeBudget();
};

// What the gateway answers to a login that the device signed.
struct SecureLoginResult {
  QUrl endpoint;  // the gateway that answered
  QString token;
  QString authData;
  bool isAdmin = false;
  Json reply;  // all of it; "subscription" is an object
};

// Runs operations of the secure gateway, on the host that will most likely answer and on the next ones where that is
// safe. All failures are SubscriptionV2Exceptions, but for a configuration that can't be loaded or read.
class SecureGatewayClient {
 public:
  SecureGatewayClient(HttpClient &http, ApiExecutor &executor, RemoteConfigService &config, GatewayDevice &device,
                      AppController &app, const QString &protocolLabel, Clock now = &std::chrono::system_clock::now);

  // Signs in and registers the device for the account. None if the account isn't admitted to the gateway yet. A later
  // sign-in or sign-out ends it with a SupersededRequest.
  QCoro::Task<std::optional<SecureLoginResult>> loginDevice(QUrl accountEndpoint, QString email, QString password,
                                                            TimeBudget budget = TimeBudget());

  // Forgets the account's record here, and lets the gateway forget this device. The latter waits for the other call if
  // the gateway can't be asked.
  QCoro::Task<> revokeDeviceCredential(QUrl accountEndpoint, QString accountToken);
  QCoro::Task<> revokeLeftDevices();

  // Says no once anybody signs in or out.
  Wanted whileSignedInAsNow() const { return m_signedInAsNow; }

  // What the gateway answers to the account's registered device, as to "get_summary" or "get_nodes". What changes
  // something is asked once, whatever the policy.
  QCoro::Task<Json> call(QUrl accountEndpoint, QString operation, QString accountToken, Wanted stillWanted = {},
                         TimeBudget budget = TimeBudget(), RetryPolicy retry = readOnly);

  // The same for the account that is signed in. Throws XboardAuthException, whose text is for the user.
  QCoro::Task<Json> callFor(std::shared_ptr<const SignedInSession> session, QString operation, Wanted stillWanted,
                            TimeBudget budget = TimeBudget(), RetryPolicy retry = readOnly);

  // For what takes more than one question.
  QCoro::Task<GatewayRoute> loadRoute(QUrl accountEndpoint);

  // Runs the steps with one gateway; if they fail there, from their beginning with the next.
  template <class T>
  QCoro::Task<T> run(GatewayOperation operation, std::function<QCoro::Task<T>(GatewayHost)> steps) {
    const auto result = std::make_shared<std::optional<T>>();
    co_await runSteps(operation, [=](GatewayHost host) { return keepResult(steps(host), result); });
    co_return std::move(**result);
  }

 private:
  struct Course;
  using Steps = std::function<QCoro::Task<>(GatewayHost)>;

  template <class T>
  static QCoro::Task<> keepResult(QCoro::Task<T> steps, std::shared_ptr<std::optional<T>> result) {
    *result = co_await steps;
  }

  QCoro::Task<Json> revoke(LeftDevice device, Wanted wanted);
  QCoro::Task<> runSteps(GatewayOperation operation, Steps steps);
  GatewayHost hostAt(const QUrl &gateway, Course &course);
  static QCoro::Task<HttpResponse> attempt(GatewayHost host, std::shared_ptr<Course> course);

  HttpClient &m_http;
  ApiExecutor &m_executor;
  RemoteConfigService &m_config;
  GatewayDevice &m_device;
  AppController &m_app;
  QString m_protocolLabel;
  Clock m_now;
  StillWanted m_signIns;  // and sign-outs: the latest counts
  Wanted m_signedInAsNow = m_signIns.begin();
  bool m_isSigningIn = false;
  Existence m_exists;
};
