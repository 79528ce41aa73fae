/*
 * Carries one operation to one gateway and back. askGateway makes and signs the body, seals it,
 * has postEnvelope send it once, and opens the answer on a worker thread. The events of the
 * attempt and the SubscriptionV2Exceptions that leave askGateway carry the same short reference,
 * made from the request's id, so a failure can be found in the log. stillWanted is asked again
 * after the waits, so that an answer nobody waits for is dropped.
 */
#include "gateway_exchange.h"

#include <QCoreApplication>

#include "app_version.h"
#include "event_references.h"
#include "gateway_errors.h"
#include "request_trace.h"
#include "worker.h"

using namespace std::chrono_literals;

static QString decryptStageName(const QString &operation) {
  static const QStringList known{"login_device", "register_device", "issue_ticket",   "redeem_ticket",
                                 "get_summary",  "get_nodes",       "reset_security", "revoke_device"};
  // Just the listed names get into the log; another operation is recorded as
  // "unknown_response_decrypt".
  return (known.contains(operation) ? operation : "unknown_response") + "_decrypt";
}

static QCoro::Task<Json> readEnvelope(Outcome<HttpResponse> answer) {
  // A failed send is thrown again by get, and a status without success by expectSuccess, so the
  // caller finds each of these failures in one outcome.
  Json envelope = co_await readJsonBody(expectSuccess(answer.get()));
  if (!envelope.is_object()) throw FormatError("the gateway's answer is no envelope");
  co_return envelope;
}

static QCoro::Task<Json> postEnvelope(GatewayHost host, Json envelope, QString requestRef) {
  // Connecting, sending and receiving have fixed limits, while the attempt as a whole gets what
  // the budget grants it.
  const HttpLimits limits{.connect = 5s, .send = 5s, .receive = 10s, .whole = host.budget.nextAttempt()};
  Json details = host.eventFields;
  details.update({{"request_ref", requestRef},
                  {"request_timeout_ms", limits.whole->count()},
                  {"connect_timeout_ms", limits.connect.count()},
                  {"send_timeout_ms", limits.send.count()},
                  {"receive_timeout_ms", limits.receive.count()}});
  const RequestTrace trace("secure_gateway", host.url, details);
  trace.recordStart("api.secure_gateway.attempt.started");

  const auto answer = co_await outcomeOf(host.http.send(
      {.url = host.url,
       .method = "POST",
       .headers = {{"Content-Type", "application/json"}, {"Accept", "application/json"}, {"Cache-Control", "no-store"}},
       .body = dumpJson(envelope),
       .limits = limits,
       .stillWanted = host.stillWanted}));
  // Reading belongs to the attempt: a bad status or a body that is no JSON object also ends as
  // "gateway_unavailable" below.
  auto reply = co_await outcomeOf(readEnvelope(answer));

  Json end{{"phase", "http_transport"}, {"outcome", answer.value ? "response_received" : "failed"}};
  RequestFacts facts = trace.facts();
  // An answer with status 502 is logged as "response_received" although it fails, and its status
  // goes through facts into the classification.
  if (answer.value) end["http_status"] = *(facts.httpStatus = answer.value->status);
  if (reply.value) {
    // The end is recorded before the check, so an attempt that is no longer wanted still has its
    // end in the log.
    trace.recordEnd("api.secure_gateway.attempt.completed", end);
    throwIfUnwanted(host.stillWanted);
    co_return std::move(*reply.value);
  }
  const NetworkFailure failure = classifyNetworkFailure(reply.failure, facts);
  end.update(toLogFields(failure));
  trace.recordEnd("api.secure_gateway.attempt.completed", end);
  // An unwanted request leaves here, before it can be logged or thrown as a failure of the
  // gateway.
  throwIfUnwanted(host.stillWanted);
  trace.recordEnd("api.secure_gateway.failed", toLogFields(failure));
  throw SubscriptionV2Exception("gateway_unavailable",
                                {.httpStatus = failure.httpStatus, .endpoint = host.url, .networkFailure = failure});
}

QCoro::Task<Json> askGateway(GatewayHost host, QString operation, Json members) {
  throwIfUnwanted(host.stillWanted);
  // Time and nonce are set within the signed body, so each call makes a new request, also when the
  // same operation is tried again.
  const Json body = signRequest(newGatewayBody(operation, members, host.now()), host.deviceKey);
  const SealedRequest request = sealRequest(body, host.settings);
  const QString requestRef = shortDigestRef(request.id);
  try {
    // open is a const lambda, and through the pointer it can still move the envelope out instead
    // of copying it. It may therefore run only once.
    const auto envelope = std::make_shared<Json>(co_await postEnvelope(host, request.envelope, requestRef));
    // Off the UI thread, since a whole subscription may be in it.
    const auto open = [=, settings = host.settings] { return openResponse(std::move(*envelope), request, settings); };
    const auto openOnWorker = [&] { return onWorker(open); };
    const auto sizeOf = [](const GatewayAnswer &answer) { return answer.size; };
    GatewayAnswer answer = co_await trackGatewayStage(decryptStageName(operation), openOnWorker, sizeOf);
    throwIfUnwanted(host.stillWanted);
    co_return std::move(answer.data);
  } catch (const SubscriptionV2Exception &failure) {
    // The key by which the gateway knows the device is lost here, and with it the registration.
    if (failure.code() == "invalid_device_signature" && members.contains("device_id"))
      throw SubscriptionV2Exception("device_not_registered", failure.request, requestRef);
    // The code stays as it was; the reference is added.
    throw failure.withRequestRef(requestRef);
  }
}

// The public key is computed from the private one, which isn't among the members. With it the
// gateway can check the signatures of later requests.
Json describeDevice(const QByteArray &deviceKey) {
  return {{"device_public_key", base64UrlNoPad(publicSigningKey(deviceKey))},
          {"platform", "macos"},
          {"app_version", shownVersion(QCoreApplication::applicationVersion())}};
}
