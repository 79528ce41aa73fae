/*
 * Sends HTTP requests through a pool of Qt network managers. send has start open a reply on a
 * manager with room, and leaves the rest to an HttpExchange. Managers with a cancelled request
 * take no new ones and are removed once their replies are gone. The functions at the end turn
 * answers into JSON or picture bytes and set the certificate authorities for the process.
 */
#include "http_client.h"

#include <QNetworkAccessManager>
#include <QNetworkProxyFactory>
#include <QSslCertificate>
#include <QSslConfiguration>

#include "http_exchange.h"
#include "one_way_body.h"
#include "worker.h"

constexpr int connectionsToOneHost = 6;  // of one manager; further requests would wait, and their time would run
constexpr qsizetype largeBody = 256 * 1024;

namespace {

class ProxyFactory : public QNetworkProxyFactory {
 public:
  explicit ProxyFactory(ProxyRule rule) : m_rule(std::move(rule)) {}
  // The rule gets the address of the query, so it can choose another proxy for each.
  QList<QNetworkProxy> queryProxy(const QNetworkProxyQuery &query) override { return {m_rule(query.url())}; }

 private:
  ProxyRule m_rule;
};

QNetworkRequest requestOf(const HttpRequest &request) {
  QNetworkRequest ours(request.url);
  ours.setRawHeader("Accept-Language", qtTrId("languageTag").toLatin1());  // servers tell people why they refuse
  // These come after the language, so a request can set an Accept-Language of its own.
  for (const auto &[name, value] : request.headers) ours.setRawHeader(name, value);
  ours.setAttribute(QNetworkRequest::RedirectPolicyAttribute, request.followsRedirects
                                                                  ? QNetworkRequest::NoLessSafeRedirectPolicy
                                                                  : QNetworkRequest::ManualRedirectPolicy);
  // Without HTTP/2 requests don't share a connection at the same time, and counting requests as
  // Manager does also counts the connections they need.
  ours.setAttribute(QNetworkRequest::Http2AllowedAttribute, false);
  ours.setAttribute(QNetworkRequest::CookieLoadControlAttribute, QNetworkRequest::Manual);
  ours.setAttribute(QNetworkRequest::CookieSaveControlAttribute, QNetworkRequest::Manual);
  // The server may close an idle connection just when a request that is sent once takes it.
  ours.setAttribute(QNetworkRequest::ConnectionCacheExpiryTimeoutSecondsAttribute, 3);
  return ours;
}

}  // namespace

QNetworkProxy goDirect(const QUrl &) { return QNetworkProxy::NoProxy; }

QByteArray HttpResponse::header(const QByteArray &name) const {
  // The first match counts. A missing header and an empty one look the same to the caller.
  for (const auto &[key, value] : headers)
    if (key.compare(name, Qt::CaseInsensitive) == 0) return value;
  return {};
}

std::optional<qint64> HttpResponse::announcedSize() const {
  bool isNumber = false;
  // A missing header is empty and, like "12 KB", no number, so both give none.
  const qint64 size = header("Content-Length").toLongLong(&isNumber);
  return isNumber ? std::optional(size) : std::nullopt;
}

// The base is built first and reads the kind from the parameter, before that is moved into the
// member of the same name.
HttpFailure::HttpFailure(NetworkFailure facts)
    : std::runtime_error("HttpFailure(" + nameOf(facts.kind).toStdString() + ")"), facts(std::move(facts)) {}

// Some requests and their connections. One that was given up may leave a connection behind that never comes about, and
// for which Qt lets all further requests to the same host wait. So its manager gets no more of them.
class HttpClient::Manager : public QNetworkAccessManager {
 public:
  explicit Manager(const ProxyRule &proxyRule) {
    setProxyFactory(new ProxyFactory(proxyRule));
    // An aborted reply finishes with this error. The mark then stays: other requests of this
    // manager run on, but new ones go elsewhere.
    connect(this, &QNetworkAccessManager::finished, this, [this](const QNetworkReply *reply) {
      m_isSpent |= reply->error() == QNetworkReply::OperationCanceledError;
    });
  }

  // Requests to different hosts are counted together, so after six the seventh gets another
  // manager even if its host is idle.
  bool isFree() const { return !m_isSpent && requestCount() < connectionsToOneHost; }
  // A manager that isn't spent stays without requests too, and can use its idle connections again.
  bool isDone() const { return m_isSpent && requestCount() == 0; }

 private:
  // Replies are children of their manager, so a finished one counts until it is deleted. isDone
  // needs that: destroying the manager would delete the replies with it.
  qsizetype requestCount() const { return findChildren<QNetworkReply *>(Qt::FindDirectChildrenOnly).size(); }

  bool m_isSpent = false;
};

HttpClient::HttpClient(ProxyRule proxyRule) : m_proxyRule(std::move(proxyRule)) {}
// Stands here because Manager has to be complete where the owning pointers are destroyed.
HttpClient::~HttpClient() = default;

QCoro::Task<HttpResponse> HttpClient::send(HttpRequest request) {
  // start sends a request without a body as GET. The empty body makes a POST without content keep
  // its method and announce a length of 0.
  if (request.method != "GET" && !request.body) request.body = "";
  HttpExchange exchange(start(request), request);
  co_return co_await exchange.answer();
}

QNetworkReply *HttpClient::start(const HttpRequest &request) {
  const QString scheme = request.url.scheme();
  // The network manager would open other schemes too, such as local files.
  if (scheme != "http" && scheme != "https") throw std::invalid_argument("only http and https are opened");
  if (!request.body) return freeManager().get(requestOf(request));

  QNetworkRequest ours = requestOf(request);
  // As Qt doesn't buffer the body, it has to be told the length beforehand.
  ours.setAttribute(QNetworkRequest::DoNotBufferUploadDataAttribute, true);
  ours.setHeader(QNetworkRequest::ContentLengthHeader, request.body->size());
  // The pointer owns the body in case something throws before there is a reply. Then the reply
  // becomes its parent, so it lives as long as Qt may read from it.
  auto body = std::make_unique<OneWayBody>(*request.body);
  QNetworkReply *reply = freeManager().sendCustomRequest(ours, request.method, body.get());
  body.release()->setParent(reply);
  return reply;
}

HttpClient::Manager &HttpClient::freeManager() {
  // Done managers are removed when the next request looks for one, not at the moment they become
  // done.
  std::erase_if(m_managers, [](const auto &manager) { return manager->isDone(); });
  for (const auto &manager : m_managers)
    if (manager->isFree()) return *manager;
  return *m_managers.emplace_back(std::make_unique<Manager>(m_proxyRule));
}

HttpResponse expectSuccess(HttpResponse response) {
  if (response.isSuccess()) return response;
  throw HttpFailure({.kind = ApiNetworkFailure::http,
                     .httpStatus = response.status,
                     .clientErrorType = nameOf(HttpClientErrorCategory::badResponse)});
}

QCoro::Task<Json> readJsonBody(HttpResponse response) {
  // Up to 262,143 bytes are parsed at once; a larger body goes to a worker, so that the calling
  // thread isn't held up.
  if (response.body.size() < largeBody) co_return parseJson(response.body);
  const auto read = [body = response.body] { return parseJson(body); };
  co_return co_await onWorker(read);
}

QCoro::Task<QByteArray> fetchPicture(HttpClient &client, QUrl address, const QObject *owner) {
  // The body may have 8 << 20 = 8,388,608 bytes. Redirects are followed, but not from https to
  // http.
  const HttpResponse answer = expectSuccess(
      co_await client.send({.url = address, .limits = {.body = 8 << 20}, .followsRedirects = true, .owner = owner}));
  co_return answer.body;
}

void trustAuthority(const QString &certificateFile) {
  QSslConfiguration connections = QSslConfiguration::defaultConfiguration();
  // This replaces the list and doesn't add to it: connections that take the default configuration
  // from now on accept the authorities of this file alone.
  connections.setCaCertificates(QSslCertificate::fromPath(certificateFile));
  QSslConfiguration::setDefaultConfiguration(connections);
}
