#pragma once

#include <QCoroTask>
#include <QNetworkProxy>
#include <QUrl>
#include <chrono>
#include <functional>

#include "json.h"
#include "records/network_failure.h"
#include "waiting.h"

class QNetworkReply;

enum class HttpClientErrorCategory {
  connectionTimeout,
  sendTimeout,
  receiveTimeout,
  badCertificate,
  badResponse,
  cancel,
  connectionError,
  unknown
};

struct HttpLimits {
  std::chrono::milliseconds connect = std::chrono::seconds(5);  // TLS included
  std::chrono::milliseconds send = std::chrono::seconds(5);     // only told in events: a small body goes with the head
  std::chrono::milliseconds receive = std::chrono::seconds(8);  // without a single byte
  std::optional<std::chrono::milliseconds> whole = std::chrono::seconds(20);  // none for a long download
  qint64 body = 64 << 20;                                                     // bytes of one that is gathered
};

using HttpHeaders = QList<std::pair<QByteArray, QByteArray>>;

// An answer of any status.
struct HttpResponse {
  QUrl url;
  int status = 0;
  HttpHeaders headers = {};
  QByteArray body = {};  // empty if it was too large, or taken as it came

  bool isSuccess() const { return status >= 200 && status <= 299; }
  QByteArray header(const QByteArray &name) const;
  std::optional<qint64> announcedSize() const;  // of the body, if the server tells it
};

// Takes a body piece by piece as it comes, and tells whether more is wanted: if not, the request ends as answered. What
// it throws ends the request too, and comes out of it.
using BodyTaker = std::function<bool(const HttpResponse &head, const QByteArray &piece)>;

struct HttpRequest {
  QUrl url;
  QByteArray method = "GET";
  HttpHeaders headers = {};
  // A request with a body, even an empty one, is sent once: whoever needs the outcome asks for it. A plain GET may be
  // sent again when the connection breaks.
  std::optional<QByteArray> body = {};
  HttpLimits limits = {};
  bool followsRedirects = false;
  const QObject *owner = nullptr;  // with its end the request ends too
  Wanted stillWanted = {};         // asked every second, since a server may send a byte now and then for ever
  BodyTaker takeBody = {};         // in place of HttpResponse::body
};

// A request that got no answer, or not the one that it needed.
class HttpFailure : public std::runtime_error {
 public:
  explicit HttpFailure(NetworkFailure facts);

  NetworkFailure facts;  // as far as the client knows them
};

// Chooses the way of each request: a proxy, or none.
using ProxyRule = std::function<QNetworkProxy(const QUrl &url)>;
QNetworkProxy goDirect(const QUrl &url);

// The program's only way to speak HTTP.
//
//   const HttpResponse answer = co_await m_http.send({.url = address, .headers = {{"Accept", "application/json"}}});
//
// Cookies aren't kept, and nothing but http and https is opened.
class HttpClient {
 public:
  explicit HttpClient(ProxyRule proxyRule);
  ~HttpClient();  // ends its requests

  // Throws HttpFailure.
  QCoro::Task<HttpResponse> send(HttpRequest request);

 private:
  class Manager;

  QNetworkReply *start(const HttpRequest &request);
  Manager &freeManager();

  ProxyRule m_proxyRule;
  std::vector<std::unique_ptr<Manager>> m_managers;
};

// The answer again, or HttpFailure if its status isn't a success.
HttpResponse expectSuccess(HttpResponse response);

// The body as JSON, whatever type it claims. Throws FormatError. Large ones are read outside the UI thread.
QCoro::Task<Json> readJsonBody(HttpResponse response);

// For a picture from somebody who may be careless or hostile. Throws HttpFailure if none comes.
QCoro::Task<QByteArray> fetchPicture(HttpClient &client, QUrl address, const QObject *owner);

// The one certificate authority for all connections from now on, in place of the system's.
void trustAuthority(const QString &certificateFile);
