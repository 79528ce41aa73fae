#include "gateway_client.h"

#include "app_controller.h"
#include "event_references.h"
#include "gateway_errors.h"
#include "records/account.h"
#include "time_limit.h"

// These only read.
static const QStringList readOperations{"get_summary", "get_nodes"};

// How far one operation has come.
struct SecureGatewayClient::Course {
  GatewayOperation operation;
  Steps steps;
  SecretBytes deviceKey;
  int attempts = 0;
  QUrl lastGateway = {};
  std::exception_ptr lastFailure = {};
};

SecureGatewayClient::SecureGatewayClient(HttpClient &http, ApiExecutor &executor, RemoteConfigService &config,
                                         GatewayDevice &device, AppController &app, const QString &protocolLabel,
                                         Clock now)
    : m_http(http),
      m_executor(executor),
      m_config(config),
      m_device(device),
      m_app(app),
      m_protocolLabel(protocolLabel),
      m_now(std::move(now)) {}

// With an old configuration the keys of a changed gateway would look like a forger's.
QCoro::Task<GatewayRoute> SecureGatewayClient::loadRoute(QUrl accountEndpoint) {
  const RemoteConfig config = co_await whileWanted(m_exists, m_config.latest());
  const auto settings = SecureGatewaySettings::parse(config->payload, m_protocolLabel);
  if (!settings) throw SubscriptionV2Exception("secure_config_disabled");
  co_return {.settings = *settings, .gateways = gatewayTargetSet(accountEndpoint, *settings)};
}

QCoro::Task<Json> SecureGatewayClient::call(QUrl accountEndpoint, QString operation, QString accountToken,
                                            Wanted stillWanted, TimeBudget budget, RetryPolicy retry) {
  throwIfUnwanted(stillWanted);
  const GatewayRoute route = co_await whileWanted(stillWanted, loadRoute(accountEndpoint));
  const auto record =
      co_await whileWanted(m_exists, m_device.readDeviceRecord(accountToken, route.settings, route.gateways.first()));
  if (!record) throw SubscriptionV2Exception("device_not_registered");
  const Json members{{"device_id", record->deviceId}};
  const auto ask = [=](GatewayHost host) { return askGateway(host, operation, members); };
  if (!readOperations.contains(operation)) retry = singleAttempt;
  co_return co_await run<Json>({route, retry, stillWanted, budget}, ask);
}

QCoro::Task<Json> SecureGatewayClient::callFor(std::shared_ptr<const SignedInSession> session, QString operation,
                                               Wanted stillWanted, TimeBudget budget, RetryPolicy retry) {
  using enum XboardAuthFailure;
  AppController &app = m_app;
  const auto told = [&](const XboardAuthException &refusal) {
    if (refusal.kind == authenticationRejected) app.takeRejection(session->authData);
    return refusal;
  };
  const QString token = session->token.trimmed();
  if (token.isEmpty())
    throw told({authenticationRejected, qtTrId("本地安全订阅凭证不完整，请重新登录"), {.endpoint = session->endpoint}});
  try {
    co_return co_await call(session->endpoint, operation, token, stillWanted, budget, retry);
  } catch (const SubscriptionV2Exception &failure) {
    throw told(gatewayErrorToUserError(failure, session->endpoint));
  }
}

QCoro::Task<> SecureGatewayClient::runSteps(GatewayOperation operation, Steps steps) {
  const auto course = std::make_shared<Course>(Course{operation, std::move(steps)});
  const QUrl first = operation.route.gateways.first();
  try {
    course->deviceKey = co_await whileWanted(m_exists, m_device.loadDeviceSeed());
    const ApiOperation ours{.url = first,
                            .retry = operation.retry,
                            .stillWanted = operation.stillWanted,
                            .candidates = operation.route.gateways,
                            .budget = operation.budget,
                            .isLogged = false};
    const auto request = [=, this](ApiExecutor::Attempt next) { return attempt(hostAt(next.url, *course), course); };
    co_await m_executor.run(ours, request);
  } catch (const TimedOut &) {
    const NetworkFailure failure =
        classifyNetworkFailure(std::current_exception(), {.stage = "secure_gateway", .endpoint = first});
    throw SubscriptionV2Exception("gateway_unavailable", {.endpoint = first, .networkFailure = failure});
  }
}

GatewayHost SecureGatewayClient::hostAt(const QUrl &gateway, Course &course) {
  const GatewayOperation &operation = course.operation;
  const Wanted wanted = [exists = Wanted(m_exists), stillWanted = operation.stillWanted] {
    return exists() && (!stillWanted || stillWanted());
  };
  return {.http = m_http,
          .settings = operation.route.settings,
          .url = gateway,
          .deviceKey = course.deviceKey,
          .now = m_now,
          .budget = operation.budget,
          .stillWanted = wanted,
          .eventFields = {{"attempt_index", ++course.attempts}, {"candidate_count", operation.route.gateways.size()}}};
}

// The executor judges a success by its status; what the steps learned is with their caller.
QCoro::Task<HttpResponse> SecureGatewayClient::attempt(GatewayHost host, std::shared_ptr<Course> course) {
  if (course->lastFailure) {
    Json fields = host.eventFields;
    fields.update({{"endpoint_ref", endpointRef(course->lastGateway)},
                   {"next_endpoint_ref", endpointRef(host.url)},
                   {"error_code", gatewayErrorCode(course->lastFailure)}});
    const auto network = networkFailureOf(course->lastFailure);
    if (network && network->httpStatus) fields["http_status"] = *network->httpStatus;
    if (course->operation.retry.goesOnAfter == &isPreSendFailure)
      fields["retry_reason"] = "pre_send_connection_failure";
    EventLog::shared().record("subscription_v2.gateway.retry", fields);
  }
  course->lastGateway = host.url;
  const auto outcome = co_await outcomeOf(course->steps(host));
  course->lastFailure = outcome.failure;
  outcome.get();
  co_return {.url = host.url, .status = 200};
}
