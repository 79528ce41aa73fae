#include "account_api.h"

#include "crypto.h"

QCoro::Task<HttpResponse> XboardApiClient::send(HttpRequest request, ApiOperation operation) {
  operation.url = request.url;
  const auto sendTo = [request, &http = m_http](ApiExecutor::Attempt attempt) {
    HttpRequest ours = request;
    ours.url = attempt.url;
    ours.limits.whole = attempt.limit;
    return http.send(ours);
  };
  return m_executor.run(operation, sendTo);
}

HttpRequest authorizedRequest(const SignedInSession &session, const QString &path) {
  return {.url = session.endpoint.resolved(QUrl(path)),
          .headers = {{"Authorization", session.authData.toUtf8()}, {"Accept", "application/json"}}};
}

HttpRequest withForm(HttpRequest request, const QList<std::pair<QString, QString>> &fields) {
  const QByteArray boundary = "form-" + randomBytes(16).toHex();
  QByteArray body;
  for (const auto &[name, value] : fields)
    body += "--" + boundary + "\r\nContent-Disposition: form-data; name=\"" + name.toUtf8() + "\"\r\n\r\n" +
            value.toUtf8() + "\r\n";
  request.method = "POST";
  request.body = body + "--" + boundary + "--\r\n";
  request.headers.emplaceBack("Content-Type", "multipart/form-data; boundary=" + boundary);
  return request;
}
