/*
 * Turns a failure on the way to the gateway into two forms: a short code for the event log and an
 * XboardAuthException with a text for the user. gatewayErrorCode sorts an exception by its type
 * and lets a code that may have come from outside through safeErrorCode. gatewayErrorToUserError
 * compares the raw code with the known ones and ends in a general text. recordGatewayStage writes
 * the events that trackGatewayStage sends around a step.
 */
#include "gateway_errors.h"

#include <QRegularExpression>

#include "api_failure_text.h"
#include "http_client.h"
#include "time_limit.h"

QString safeErrorCode(const QString &code) {
  // The whole text has to fit. " Rate_Limited " becomes "rate_limited", while an empty code, one
  // with a space inside or one of 65 letters becomes "invalid_error_code".
  static const QRegularExpression plain("\\A[a-z0-9_]{1,64}\\z");
  const QString text = code.trimmed().toLower();
  return plain.match(text).hasMatch() ? text : "invalid_error_code";
}

QString gatewayErrorCode(const std::exception_ptr &failure) {
  try {
    // Throwing it again is how the type is found out. The pointer must not be null, since
    // rethrow_exception needs an exception.
    std::rethrow_exception(failure);
  } catch (const Failure &known) {
    return safeErrorCode(known.code());
  } catch (const HttpFailure &http) {
    return "http_client_" + http.facts.clientErrorType.value_or(nameOf(HttpClientErrorCategory::unknown));
  } catch (const FormatError &) {
    return "invalid_format";
  } catch (const std::invalid_argument &) {
    // std::invalid_argument derives from std::logic_error, so its handler has to stand first, or
    // it would be logged as "state_error".
    return "invalid_argument";
  } catch (const std::logic_error &) {
    return "state_error";
  } catch (const TimedOut &) {
    return "gateway_unavailable";
  } catch (...) {
    return "unexpected_error";
  }
}

// The gateway and this program don't understand each other, or somebody stands between them.
static const QStringList protocolCodes{"invalid_response_envelope",
                                       "invalid_server_signature",
                                       "invalid_response_payload",
                                       "invalid_response_data",
                                       "invalid_signature",
                                       "invalid_ciphertext",
                                       "invalid_nonce",
                                       "invalid_tag",
                                       "invalid_token",
                                       "invalid_auth_data",
                                       "invalid_device_id",
                                       "invalid_device_expires_at",
                                       "invalid_subscription",
                                       "subscription_v2_rejected",
                                       "invalid_device_key",
                                       "invalid_device_signature",
                                       "replayed_request",
                                       "unknown_operation"};

XboardAuthException gatewayErrorToUserError(const SubscriptionV2Exception &failure, const QUrl &accountEndpoint) {
  using enum XboardAuthFailure;
  const QString &code = failure.code();
  // The copy names the account's endpoint in place of the gateway's, and keeps the network failure
  // for the text below.
  FailedRequest request = failure.request;
  request.endpoint = accountEndpoint;
  const auto as = [&](XboardAuthFailure kind, const QString &text) { return XboardAuthException(kind, text, request); };

  if (code == "invalid_credentials") return as(authenticationRejected, qtTrId("邮箱或密码错误"));
  if (code == "rate_limited") return as(rateLimited, qtTrId("登录尝试过于频繁，请稍后再试"));
  if (code == "device_limit_reached")
    return as(secureServiceRejected, qtTrId("已达到安全设备数量上限，请先在已登录设备退出账号"));
  if (code == "device_not_registered") return as(authenticationRejected, qtTrId("安全设备凭证已失效，请重新登录"));
  if (code == "secure_config_disabled")
    return as(secureProtocolRejected, qtTrId("安全登录配置不可用，请刷新配置后重试"));
  if (code == "subscription_unavailable") return as(subscriptionUnavailable, qtTrId("当前订阅不可用"));
  if (code == "ip_blocked") return as(secureServiceRejected, qtTrId("当前登录 IP 已被限制，请联系客服"));
  if (code == "request_expired")
    return as(secureProtocolRejected, qtTrId("本机时间与服务器时间偏差过大，请校准系统时间后重试"));
  // Some of these codes are built by requireNonEmptyStringField and requireIntField: an answer
  // without "tag" comes here as "invalid_tag".
  if (protocolCodes.contains(code)) return as(secureProtocolRejected, qtTrId("安全登录响应校验失败，请重试或导出日志"));
  if (code == "gateway_unavailable" || code == "temporary_unavailable") {
    const auto &network = request.networkFailure;
    // Without a network failure, or with one for which isOfOwnNetwork is false, the general text
    // is shown.
    return as(unavailable, network && isOfOwnNetwork(*network) ? describeApiFailure(*network)
                                                               : qtTrId("安全订阅服务暂时不可用，请稍后重试"));
  }
  // A code that no branch above knows ends here, also one that a gateway introduces later. The
  // text doesn't show it.
  return as(secureServiceRejected, qtTrId("安全登录服务返回业务异常，请稍后重试"));
}

void recordGatewayStage(const char *outcome, const QString &stage, const Json &details) {
  Json fields{{"stage", stage}};
  // Details win over what is there: a member "stage" among them would replace the argument.
  fields.update(details);
  EventLog::shared().record(QStringLiteral("subscription.pipeline.") + outcome, fields);
}
