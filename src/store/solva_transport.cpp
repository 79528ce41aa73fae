#include "solva_transport.h"

SolvaStoreException::SolvaStoreException(SolvaStoreFailure kind, std::optional<qint64> answer)
    : Failure(textOf(kind),
              "the store failed: " + textOf(kind) + (answer ? ' ' + QString::number(*answer) : QString())),
      kind(kind),
      answer(answer) {}

QCoro::Task<SolvaAnswer> SolvaTransport::send(QString path, QUrlQuery query, std::optional<Json> body) {
  HttpRequest request{.url = QUrl(m_host + "/api" + path),
                      .headers = {{"Accept", "application/json"}, {"X-Requested-With", "XMLHttpRequest"}},
                      .limits = m_limits};
  if (!query.isEmpty()) request.url.setQuery(query);
  if (body) {
    request.method = "POST";
    request.headers.emplaceBack("Content-Type", "application/json");
    request.body = dumpJson(*body);
  }
  const auto sent = co_await outcomeOf(m_http.send(request));
  if (!sent.value) throw SolvaStoreException(SolvaStoreFailure::network);
  const int status = sent.value->status;
  const auto read = co_await outcomeOf(readJsonBody(*sent.value));
  if (read.value && read.value->is_object()) co_return SolvaAnswer{status, *read.value};
  if (status == 200) throw SolvaStoreException(SolvaStoreFailure::invalidResponse);
  throw SolvaStoreException(SolvaStoreFailure::http, status);
}
