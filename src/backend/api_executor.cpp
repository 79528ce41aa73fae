/*
 * Carries an operation from host to host until one answers, the policy forbids another try, or
 * hosts or time run out. A Course holds the state of one run: the hosts known, those not yet asked
 * and the last outcome. Each round asks the registry for an order, tries its first host and
 * reports the result back, so the next order can take it into account. The last outcome is what
 * the caller gets, as an answer or as an exception. One time budget covers all of it, the loading
 * of the hosts included.
 */
#include "api_executor.h"

#include <QScopeGuard>

#include "endpoint.h"
#include "event_log.h"
#include "request_trace.h"
#include "time_limit.h"

using namespace std::chrono_literals;

// Can be negative once the time is over.
std::chrono::milliseconds TimeBudget::remaining() const {
  return m_whole - std::chrono::milliseconds(m_since.elapsed());
}

std::chrono::milliseconds TimeBudget::nextAttempt() const {
  if (remaining() <= 0ms) throw TimedOut(m_whole, "API operation exceeded its time budget");
  // With the default 45 s and 20 s, an attempt that begins after 30 s gets 15 s, not 20.
  return std::min(m_attempt, remaining());
}

// How far one operation has come.
struct ApiExecutor::Course {
  // Must stay the first member, because the initial value of httpsOnly is read from it.
  ApiOperation operation;
  QList<QUrl> candidates = {};
  // Shrinks with each attempt, while candidates keeps the whole list for the registry.
  QList<QUrl> untried = {};
  // Can turn true during a run, but never back to false.
  bool httpsOnly = operation.url.scheme() == "https";
  int attempts = 0;
  Outcome<HttpResponse> last = {};
};

// None for a success, and for what didn't come from the network.
static std::optional<NetworkFailure> failureOf(const Outcome<HttpResponse> &outcome, RequestFacts facts) {
  // An answer with an error status is a failure too, though nothing was thrown; its status then
  // goes into the facts.
  if (outcome.value ? outcome.value->isSuccess() : !networkFailureOf(outcome.failure)) return {};
  if (outcome.value) facts.httpStatus = outcome.value->status;
  return classifyNetworkFailure(outcome.failure, facts);
}

static Json eventFieldsOf(const Outcome<HttpResponse> &outcome, const std::optional<NetworkFailure> &failure) {
  Json fields{{"phase", "http_transport"}, {"outcome", outcome.value ? "response_received" : "failed"}};
  if (outcome.value) fields["http_status"] = outcome.value->status;
  if (outcome.failure && failure) fields.update(toLogFields(*failure));
  return fields;
}

QCoro::Task<HttpResponse> ApiExecutor::run(ApiOperation operation, Request request) {
  throwIfUnwanted(operation.stillWanted);
  if (!operation.budget) operation.budget.emplace();
  // Called only for its exception: a shared budget that is used up ends the operation before hosts
  // are loaded.
  operation.budget->nextAttempt();
  // Copied after the budget is set, since the later steps read it from this copy without a test.
  Course course{operation};
  if (operation.candidates)
    course.candidates = *operation.candidates;
  else
    course.candidates =
        co_await whileWanted(operation.stillWanted, withTimeLimit(candidates(), operation.budget->remaining()));
  course.untried = course.candidates;

  while (course.attempts < operation.retry.hosts) {
    auto order = nextHosts(course);
    // A list given by the caller is final; only hosts from the remote configuration are filled up
    // with newer ones.
    if (order.endpoints.isEmpty() && !operation.candidates) {
      co_await whileWanted(operation.stillWanted, takeNewHosts(course));
      order = nextHosts(course);
    }
    if (order.endpoints.isEmpty()) break;
    // Gives the lease back after each round, also when the attempt throws. The executor may be
    // gone by then, so its existence is tested before the registry is touched.
    const auto released = qScopeGuard([&, exists = Wanted(m_exists)] {
      if (exists()) m_registry.releaseProbeLease(order.lease);
    });
    if (!co_await mayAskNext(course, order.endpoints.first(), request)) break;
  }
  if (course.attempts == 0)
    throw XboardAuthException(XboardAuthFailure::noAvailableHost, qtTrId("当前没有可信的 API 节点，请刷新后重试"));
  // Throws if the last attempt ended with an exception; an answer with an error status is returned
  // like others.
  co_return course.last.get();
}

ApiEndpointRegistry::Order ApiExecutor::nextHosts(Course &course) {
  course.untried.removeIf([&](const QUrl &endpoint) { return course.httpsOnly && endpoint.scheme() != "https"; });
  // Only the first attempt of an operation may be used to probe.
  return m_registry.orderEndpointCandidates(course.candidates,
                                            {.preferred = course.operation.url,
                                             .allowed = course.untried,
                                             .probe = course.operation.retry.probes && course.attempts == 0});
}

// A stored configuration may list hosts that are long gone. The new one is on its way then, if it can be had.
QCoro::Task<> ApiExecutor::takeNewHosts(Course &course) {
  const auto latest =
      co_await whileWanted(m_exists, outcomeOf(withTimeLimit(m_config.latest(), course.operation.budget->remaining())));
  // A failed load isn't reported; the run then ends with what it has.
  if (!latest.value) co_return;
  for (const QUrl &endpoint : (*latest.value)->endpoints) {
    // Hosts already asked are still among the candidates, so they don't come back as untried.
    if (course.candidates.contains(endpoint)) continue;
    course.candidates.append(endpoint);
    course.untried.append(endpoint);
  }
}

// Asks one host, and tells whether the next one may be asked as well.
QCoro::Task<bool> ApiExecutor::mayAskNext(Course &course, QUrl endpoint, Request request) {
  const ApiOperation &operation = course.operation;
  throwIfUnwanted(operation.stillWanted);
  // Throws TimedOut when the time is over, even after earlier attempts, whose failure the caller
  // then doesn't see.
  const std::chrono::milliseconds limit = operation.budget->nextAttempt();
  // Taken out before the request, so that a host that fails isn't asked again in this run.
  course.untried.removeIf([&](const QUrl &other) { return isSameOrigin(other, endpoint); });
  const QUrl address = movedTo(endpoint, operation.url);

  Json details = operation.eventFields;
  details.update({{"attempt_index", ++course.attempts},
                  {"candidate_count", course.candidates.size()},
                  {"retry_policy", operation.retry.name},
                  {"request_timeout_ms", limit.count()}});
  const RequestTrace trace("api_request", address, details);
  if (operation.isLogged) trace.recordStart("api.request.route.attempt.started");

  course.last = co_await whileWanted(m_exists, outcomeOf(request({address, limit})));
  const auto failure = failureOf(course.last, trace.facts());
  if (operation.isLogged) trace.recordEnd("api.request.route.attempt.completed", eventFieldsOf(course.last, failure));
  // Before the failure is judged: one that nobody waits for counts for nothing.
  const bool isSuccess = course.last.value && course.last.value->isSuccess();
  // A success gets past this if the operation accepts it, so that sendOnce can still report an
  // order that went through after its page was left.
  if (!isSuccess || !operation.acceptsSuccessWhenUnwanted) throwIfUnwanted(operation.stillWanted);

  if (isSuccess) {
    m_registry.recordSuccess(address, course.candidates);
    if (operation.isLogged) detach(m_store.recordSuccess(endpoint));
  }
  // Also ends the run after an exception that didn't come from the network; run throws it on.
  if (!failure) co_return false;
  if (isRetryableAtNextEndpoint(*failure)) {
    m_registry.recordFailure(address, course.candidates);
    if (operation.isLogged) trace.recordEnd("api.request.route.failed", toLogFields(*failure));
  }
  // From now on nextHosts drops the hosts without https, so a certificate failure doesn't lead to
  // an unencrypted request.
  course.httpsOnly |= isPreSendCertificateFailure(*failure);
  co_return operation.retry.goesOnAfter(*failure);
}

QCoro::Task<QList<QUrl>> ApiExecutor::candidates() {
  try {
    const RemoteConfig config = co_await whileWanted(m_exists, m_config.inUse());
    co_return orderWithPreferred(config->endpoints, m_store.readLastSuccessfulEndpoint());
  } catch (const ApiRemoteConfigException &failure) {
    // Callers thus have one type of exception to handle for missing hosts, with the message for
    // the user kept.
    throw XboardAuthException(XboardAuthFailure::noAvailableHost, failure.userMessage, failure.request);
  }
}

QCoro::Task<QList<QUrl>> ApiExecutor::candidatesFor(QUrl host) {
  const auto lastHost = m_store.readLastSuccessfulEndpoint();
  QList<QUrl> hosts = co_await candidates();
  // The account's host comes first also when the last successful one is no longer in the
  // configuration.
  if (!lastHost || !isAmong(hosts, *lastHost)) hosts = orderWithPreferred(hosts, host);
  // This can leave the list empty.
  if (host.scheme() == "https") hosts.removeIf([](const QUrl &other) { return other.scheme() != "https"; });
  co_return hosts;
}
