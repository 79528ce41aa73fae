#include "account_api.h"

#include "crypto.h"

static HttpRequest on(const ApiExecutor::Attempt &attempt, HttpRequest request) {
  request.url = attempt.url;
  request.limits.whole = attempt.limit;
  return request;
}

QCoro::Task<HttpResponse> XboardApiClient::send(HttpRequest request, ApiOperation operation) {
  operation.url = request.url;
  const auto sendTo = [request, &http = m_http](ApiExecutor::Attempt attempt) {
    return http.send(on(attempt, request));
  };
  return m_executor.run(operation, sendTo);
}

static bool mayHaveTakenEffect(const Outcome<HttpResponse> &sent) {
  if (sent.value) return sent.value->isSuccess() || sent.value->status == 408 || sent.value->status >= 500;
  const auto failure = networkFailureOf(sent.failure);
  return !failure || !isPreSendFailure(*failure);
}

static QCoro::Task<HttpResponse> sendNoting(HttpClient &http, HttpRequest request, std::shared_ptr<bool> effect) {
  *effect = true;  // also if nobody waits for the answer any more
  const auto sent = co_await outcomeOf(http.send(request));
  *effect = mayHaveTakenEffect(sent);
  co_return sent.get();
}

QCoro::Task<XboardApiClient::Sent> XboardApiClient::sendOnce(HttpRequest request, ApiOperation operation) {
  operation.url = request.url;
  operation.retry = singleAttempt;
  operation.acceptsSuccessWhenUnwanted = true;
  const auto effect = std::make_shared<bool>(false);
  const auto sendTo = [=, &http = m_http](ApiExecutor::Attempt attempt) {
    return sendNoting(http, on(attempt, request), effect);
  };
  const auto sent = co_await outcomeOf(m_executor.run(operation, sendTo));
  co_return {sent, *effect};
}

HttpRequest authorizedRequest(const SignedInSession &session, const QString &path) {
  return {.url = session.endpoint.resolved(QUrl(path)),
          .headers = {{"Authorization", session.authData.toUtf8()}, {"Accept", "application/json"}}};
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
  const QByteArray boundary = "form-" + randomBytes(16).toHex();
  QByteArray body;
  for (const auto &[name, value] : fields)
    body += "--" + boundary + "\r\nContent-Disposition: form-data; name=\"" + name.toUtf8() + "\"\r\n\r\n" +
            value.toUtf8() + "\r\n";
  return asPost(std::move(request), "multipart/form-data; boundary=" + boundary, body + "--" + boundary + "--\r\n");
}
