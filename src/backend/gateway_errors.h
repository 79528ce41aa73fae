#pragma once

#include "event_log.h"
#include "failures.h"
#include "waiting.h"

// What the log and the user are told when the secure gateway refused or failed.

// A short code for events, which holds nothing that a server could have put there.
QString gatewayErrorCode(const std::exception_ptr &failure);
QString safeErrorCode(const QString &code);

// The same failure in the terms of the account, with a text for the user.
XboardAuthException gatewayErrorToUserError(const SubscriptionV2Exception &failure, const QUrl &accountEndpoint);

void recordGatewayStage(const char *outcome, const QString &stage, const Json &details = Json::object());

// Runs a step of the way to a profile or a session, and tells the event log how it went.
//
//   const auto read = [=] { return m_device.read(token, settings, gateway); };
//   const auto record = co_await trackGatewayStage("profile_credential_read", read);
template <class Function, class T = typename std::invoke_result_t<Function>::value_type>
QCoro::Task<T> trackGatewayStage(QString stage, Function step,
                                 std::type_identity_t<std::function<qsizetype(const T &)>> sizeOf = {}) {
  recordGatewayStage("started", stage);
  try {
    T result = co_await step();
    recordGatewayStage("completed", stage, sizeOf ? Json{{"content_bytes", sizeOf(result)}} : Json::object());
    co_return result;
  } catch (const SupersededRequest &) {
    recordGatewayStage("deferred", stage);
    throw;
  } catch (...) {
    recordGatewayStage("failed", stage, {{"error_code", gatewayErrorCode(std::current_exception())}});
    throw;
  }
}
