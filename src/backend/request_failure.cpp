/*
 * Turns exceptions of several layers into one NetworkFailure, writes it as log fields and answers
 * what may be done after it. classifyNetworkFailure adds what the caller knows of the request, and
 * a valid HTTP status overrules the kind found in the exception. The questions at the end build on
 * each other, from a bad certificate noticed before sending, through failures before sending, to
 * requests that count as unserved.
 */
#include "request_failure.h"

#include "event_references.h"
#include "failures.h"
#include "http_client.h"
#include "time_limit.h"

static QString snakeCase(const QString &name) {
  QString text;
  // connectionRefused becomes connection_refused.
  for (const QChar letter : name) text += letter.isUpper() ? QString(u'_') + letter.toLower() : QString(letter);
  return text;
}

static bool isCertificateReason(const std::optional<ApiTlsFailure> &reason) {
  return reason && *reason != ApiTlsFailure::handshakeFailed;
}

std::optional<NetworkFailure> networkFailureOf(const std::exception_ptr &failure) {
  if (!failure) return {};
  try {
    std::rethrow_exception(failure);
  } catch (const HttpFailure &http) {
    return http.facts;
  } catch (const TimedOut &timeOut) {
    return NetworkFailure{.kind = ApiNetworkFailure::timeout,
                          .timeoutPhase = ApiNetworkTimeoutPhase::operation,
                          .timeoutMs = timeOut.limit.count()};
  } catch (const ApiRemoteConfigException &config) {
    return config.request.networkFailure;
  } catch (const XboardAuthException &account) {
    return account.request.networkFailure;
  } catch (const SubscriptionV2Exception &gateway) {
    return gateway.request.networkFailure;
  } catch (...) {
    // An exception of another type has no network facts; classifyNetworkFailure then starts from a
    // default NetworkFailure.
    return {};
  }
}

NetworkFailure classifyNetworkFailure(const std::exception_ptr &failure, const RequestFacts &facts) {
  NetworkFailure result = networkFailureOf(failure).value_or(NetworkFailure());
  result.stage = facts.stage;
  result.elapsedMs = facts.elapsedMs;
  if (!facts.attemptId.isEmpty()) result.attemptId = facts.attemptId;
  if (!facts.endpoint.isEmpty()) result.endpointRef = endpointRef(facts.endpoint);
  if (facts.httpStatus) result.httpStatus = facts.httpStatus;
  // A status outside 100 to 599, such as 0, counts as none, so the kind from the exception stands.
  if (result.httpStatus && (*result.httpStatus < 100 || *result.httpStatus > 599)) result.httpStatus.reset();
  if (result.httpStatus) {
    // An answer came, so a TLS reason or timeout phase no longer applies. timeoutMs may stay
    // behind, but toLogFields writes it only for a timeout.
    result.kind = ApiNetworkFailure::http;
    result.tlsReason.reset();
    result.timeoutPhase.reset();
  }
  return result;
}

Json toLogFields(const NetworkFailure &failure) {
  Json fields{{"reason", snakeCase(nameOf(failure.kind))}, {"stage", failure.stage}};
  const auto add = [&](const char *key, const auto &value) {
    if (value) fields[key] = *value;
  };
  if (failure.tlsReason) fields["tls_reason"] = snakeCase(nameOf(*failure.tlsReason));
  if (isPreSendCertificateFailure(failure)) fields["pre_send_certificate_failure"] = true;
  add("os_error_code", failure.osErrorCode);
  add("http_status", failure.httpStatus);
  add("elapsed_ms", failure.elapsedMs);
  add("endpoint_ref", failure.endpointRef);
  add("attempt_id", failure.attemptId);
  if (failure.timeoutPhase) fields["timeout_phase"] = nameOf(*failure.timeoutPhase);
  add("client_error_type", failure.clientErrorType);
  if (failure.kind == ApiNetworkFailure::timeout) add("timeout_ms", failure.timeoutMs);
  add("connect_timeout_ms", failure.connectTimeoutMs);
  add("send_timeout_ms", failure.sendTimeoutMs);
  add("receive_timeout_ms", failure.receiveTimeoutMs);
  return fields;
}

bool isPreSendCertificateFailure(const NetworkFailure &failure) {
  // The general handshakeFailed isn't enough, as it is also the reason when no certificate error
  // was told.
  return failure.preSendCertificateFailure && failure.kind == ApiNetworkFailure::tls &&
         isCertificateReason(failure.tlsReason) && !failure.httpStatus;
}

bool isRetryableAtNextEndpoint(const NetworkFailure &failure) {
  // Must come before the switch, where the kind tls falls under default and gives false.
  if (isPreSendCertificateFailure(failure)) return true;
  // With a status the kind no longer matters: 502, 503 and 504 go on to the next endpoint, while
  // 500 or 404 would not.
  if (failure.httpStatus) return *failure.httpStatus >= 502 && *failure.httpStatus <= 504;
  switch (failure.kind) {
    case ApiNetworkFailure::dns:
    case ApiNetworkFailure::timeout:
    case ApiNetworkFailure::connectionRefused:
    case ApiNetworkFailure::connectionReset:
    case ApiNetworkFailure::network:
      return true;
    default:
      return false;
  }
}

bool isPreSendFailure(const NetworkFailure &failure) {
  if (isPreSendCertificateFailure(failure)) return true;
  if (failure.httpStatus) return false;
  // Only a timeout while connecting counts. In the receive phase the server may already have acted
  // on the request.
  return failure.kind == ApiNetworkFailure::dns || failure.kind == ApiNetworkFailure::connectionRefused ||
         (failure.kind == ApiNetworkFailure::timeout && failure.timeoutPhase == ApiNetworkTimeoutPhase::connect);
}

bool isUnserved(const NetworkFailure &failure) {
  const int status = failure.httpStatus.value_or(0);
  // Narrower than the retry rule for gateways: 502 and 504 don't count, since a server behind the
  // gateway may have handled the request.
  return isPreSendFailure(failure) || (status >= 300 && status <= 399) || status == 404 || status == 503;
}
