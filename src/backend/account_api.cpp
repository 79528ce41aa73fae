/*
 * Builds requests to the account backend and sends them through the shared executor. Both ways of
 * sending hand the executor a function that makes one HTTP exchange for each attempt. That
 * exchange corrects the status of hidden refusals and reports rejected credentials to the
 * AppController before the executor sees the answer. Sending once also keeps track of whether the
 * request may have changed something, even if its answer is lost.
 */
#include "account_api.h"

#include "api_replies.h"
#include "app_controller.h"
#include "crypto.h"
#include "rejection.h"

static const QByteArray authorization = "Authorization";

static QCoro::Task<bool> isRefusal(HttpResponse answer) {
  if (!answer.body.contains("\"fail\"")) co_return false;  // most answers, and some are long
  // A body that can't be parsed becomes an empty value here instead of an exception.
  const Json reply = (co_await outcomeOf(readJsonBody(answer))).value.value_or(Json());
  co_return memberOf(reply, "status") == "fail" && !extractApiErrorMessage(reply).isEmpty();
}

// Gives an empty string for a request without the header.
static QString authDataOf(const HttpRequest &request) {
  const auto header = std::ranges::find(request.headers, authorization, &HttpHeaders::value_type::first);
  return header == request.headers.end() ? QString() : header->second;
}

// Some refusals come with the status of a success. From here on they have that of others.
static QCoro::Task<HttpResponse> ask(HttpClient &http, AppController &app, HttpRequest request,
                                     ApiExecutor::Attempt attempt) {
  // The request is this attempt's own copy, so the host and limit set here don't leak into the
  // next attempt.
  request.url = attempt.url;
  request.limits.whole = attempt.limit;
  HttpResponse answer = co_await http.send(request);
  // This has to come before the executor judges the answer, or a 200 with a refusal in it would
  // count as a success of the host.
  if (answer.isSuccess() && co_await isRefusal(answer)) answer.status = 400;
  if (isRejection(answer.status)) app.takeRejection(authDataOf(request));
  co_return HttpResponse(answer);
}

QCoro::Task<HttpResponse> XboardApiClient::send(HttpRequest request, ApiOperation operation) {
  operation.url = request.url;
  const auto sendTo = [request, &http = m_http, &app = m_app](ApiExecutor::Attempt attempt) {
    return ask(http, app, request, attempt);
  };
  return m_executor.run(operation, sendTo);
}

static bool mayHaveTakenEffect(const Outcome<HttpResponse> &sent) {
  // An answer of 200, 408 or 502 gives true; 422 gives false, and so does the 400 that ask puts on
  // a hidden refusal.
  if (sent.value) return sent.value->isSuccess() || sent.value->status == 408 || sent.value->status >= 500;
  const auto failure = networkFailureOf(sent.failure);
  // Only a network failure known to have come before sending rules an effect out. A failure of
  // another kind counts as a possible effect.
  return !failure || !isPreSendFailure(*failure);
}

static QCoro::Task<HttpResponse> askNoting(HttpClient &http, AppController &app, HttpRequest request,
                                           ApiExecutor::Attempt attempt, std::shared_ptr<bool> effect) {
  *effect = true;  // also if nobody waits for the answer any more
  const auto sent = co_await outcomeOf(ask(http, app, request, attempt));
  *effect = mayHaveTakenEffect(sent);
  co_return sent.get();
}

QCoro::Task<XboardApiClient::Sent> XboardApiClient::sendOnce(HttpRequest request, ApiOperation operation) {
  operation.url = request.url;
  operation.retry = singleAttempt;
  operation.acceptsSuccessWhenUnwanted = true;
  // Stays false if the executor gives up before it asks a host, for instance because there is
  // none.
  const auto effect = std::make_shared<bool>(false);
  // The flag is shared, not referenced, because an attempt may outlast the wait for it.
  const auto sendTo = [=, &http = m_http, &app = m_app](ApiExecutor::Attempt attempt) {
    return askNoting(http, app, request, attempt, effect);
  };
  const auto sent = co_await whileWanted(m_exists, outcomeOf(m_executor.run(operation, sendTo)));
  co_return {sent, *effect};
}

HttpRequest authorizedRequest(const SignedInSession &session, const QString &path) {
  // A path that begins with a slash replaces the whole path of the endpoint; scheme and host stay.
  return {.url = session.endpoint.resolved(QUrl(path)),
          .headers = {{authorization, session.authData.toUtf8()}, {"Accept", "application/json"}}};
}

static HttpRequest asPost(HttpRequest request, const QByteArray &type, const QByteArray &body) {
  request.method = "POST";
  request.body = body;
  request.headers.emplaceBack("Content-Type", type);
  return request;
}

HttpRequest withJson(HttpRequest request, const Json &body) {
  return asPost(std::move(request), "application/json", dumpJson(body));
}

HttpRequest withForm(HttpRequest request, const QList<std::pair<QString, QString>> &fields) {
  // 16 random bytes give 32 hex digits, so a value will practically never contain the boundary.
  const QByteArray boundary = "form-" + randomBytes(16).toHex();
  QByteArray body;
  for (const auto &[name, value] : fields)
    body += "--" + boundary + "\r\nContent-Disposition: form-data; name=\"" + name.toUtf8() + "\"\r\n\r\n" +
            value.toUtf8() + "\r\n";
  return asPost(std::move(request), "multipart/form-data; boundary=" + boundary, body + "--" + boundary + "--\r\n");
}
