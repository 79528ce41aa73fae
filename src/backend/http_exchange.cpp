/*
 * Carries one network reply to a single outcome: an HttpResponse of any status, or an HttpFailure
 * with the facts known so far. Signals of the reply restart the phase timer, bring in the body
 * and, with finished, settle what is still open. Timers, the owner's end and a no from stillWanted
 * go through stop. Each early end settles the answer first and aborts after, since abort makes the
 * reply emit finished too, and finish then tries to settle with facts of its own.
 */
#include "http_exchange.h"

#include <QNetworkAccessManager>

#include "endpoint.h"

using namespace std::chrono_literals;

constexpr qint64 unreadBytes = 1 << 20;  // then a slow taker holds the server back

static ApiTlsFailure reasonOf(QSslError::SslError error) {
  switch (error) {
    case QSslError::UnableToGetIssuerCertificate:
    case QSslError::UnableToGetLocalIssuerCertificate:
    case QSslError::UnableToVerifyFirstCertificate:
      return ApiTlsFailure::missingIssuer;
    case QSslError::SelfSignedCertificate:
    case QSslError::SelfSignedCertificateInChain:
    case QSslError::CertificateUntrusted:
      return ApiTlsFailure::untrusted;
    case QSslError::CertificateNotYetValid:
      return ApiTlsFailure::notYetValid;
    case QSslError::CertificateExpired:
      return ApiTlsFailure::expired;
    case QSslError::HostNameMismatch:
      return ApiTlsFailure::hostnameMismatch;
    case QSslError::CertificateRevoked:
      return ApiTlsFailure::revoked;
    default:
      return ApiTlsFailure::certificateVerifyFailed;
  }
}

// A certificate may have several faults; the one that says most is declared first.
static ApiTlsFailure reasonOf(const QList<QSslError> &errors) {
  // Stays as it is for an empty list; std::min lets an error replace it only with a reason that is
  // declared earlier in the enum.
  ApiTlsFailure reason = ApiTlsFailure::handshakeFailed;
  for (const QSslError &error : errors) reason = std::min(reason, reasonOf(error.error()));
  return reason;
}

static ApiNetworkFailure kindOf(const QNetworkReply &reply) {
  switch (reply.error()) {
    case QNetworkReply::ConnectionRefusedError:
    case QNetworkReply::ProxyConnectionRefusedError:
      return ApiNetworkFailure::connectionRefused;
    case QNetworkReply::RemoteHostClosedError:
    // Here this means a lost connection whose body can't be read again, since isAnswered has
    // already let the redirects 307 and 308 through.
    case QNetworkReply::ContentReSendError:
    case QNetworkReply::ProxyConnectionClosedError:
      return ApiNetworkFailure::connectionReset;
    case QNetworkReply::HostNotFoundError:
    case QNetworkReply::ProxyNotFoundError:
      return ApiNetworkFailure::dns;
    case QNetworkReply::TimeoutError:
    case QNetworkReply::ProxyTimeoutError:
      return ApiNetworkFailure::timeout;
    case QNetworkReply::OperationCanceledError:
      return ApiNetworkFailure::cancelled;
    case QNetworkReply::SslHandshakeFailedError:
      return ApiNetworkFailure::tls;
    default:
      return reply.errorString().contains("Permission denied") ? ApiNetworkFailure::permissionDenied
                                                               : ApiNetworkFailure::network;
  }
}

// Whether the answer that came is whole. A status of 400 and above is an error for Qt as well.
static bool isAnswered(const QNetworkReply &reply) {
  const auto error = reply.error();
  const int status = reply.attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
  // Qt would send the body again to the other address, though it isn't to follow, and gives up since it can't.
  if (error == QNetworkReply::ContentReSendError && (status == 307 || status == 308)) return true;
  // Qt numbers its connection and proxy transport errors below ProxyAuthenticationRequiredError
  // and those of an answer above. A 404 comes as ContentNotFoundError and counts as answered,
  // while a 200 whose connection breaks halfway comes as RemoteHostClosedError and doesn't.
  return status > 0 && (error == QNetworkReply::NoError || error >= QNetworkReply::ProxyAuthenticationRequiredError) &&
         error != QNetworkReply::ContentReSendError;
}

HttpExchange::HttpExchange(QNetworkReply *reply, const HttpRequest &request)
    : m_reply(reply),
      m_limits(request.limits),
      m_takeBody(request.takeBody),
      m_sent(request.body && request.body->isEmpty()) {
  if (m_takeBody) reply->setReadBufferSize(unreadBytes);
  connect(reply, &QNetworkReply::requestSent, this, [this] { waitForBytes(); });
  connect(reply, &QNetworkReply::metaDataChanged, this, [this] { waitForBytes(); });
  connect(reply, &QNetworkReply::readyRead, this, [this] { receive(); });
  // Of several requests that wait for one host, Qt tells only the first what is wrong with the certificate.
  connect(reply->manager(), &QNetworkAccessManager::sslErrors, this, [this](const auto *told, const auto &errors) {
    if (m_reply && isSameOrigin(told->url(), m_reply->url())) m_certificateErrors = errors;
  });
  connect(reply, &QNetworkReply::finished, this, [this] { finish(); });
  // m_reply is already null when this signal comes, which is why stop checks it before the abort.
  connect(reply, &QObject::destroyed, this, [this] { cancel(); });
  if (request.owner) connect(request.owner, &QObject::destroyed, this, [this] { cancel(); });

  for (QTimer *timer : {&m_phase, &m_whole}) timer->setSingleShot(true);
  m_phase.callOnTimeout(this, [this] { timeOut(m_sent ? m_limits.receive : m_limits.connect); });
  m_whole.callOnTimeout(this, [this] { timeOut(*m_limits.whole); });
  m_whole.setTimerType(Qt::PreciseTimer);  // others end early, and one more host would get the rest
  if (m_limits.whole) m_whole.start(*m_limits.whole);
  if (!m_sent) m_phase.start(m_limits.connect);  // Qt doesn't tell when a request with an empty body is sent
  if (!request.stillWanted) return;
  m_question.callOnTimeout(this, [this, wanted = request.stillWanted] {
    if (!wanted()) cancel();
  });
  m_question.start(1s);
}

// Connections and members are still alive here, so deleting the reply emits destroyed, and cancel
// settles an answer that is still open.
HttpExchange::~HttpExchange() { delete m_reply; }

void HttpExchange::waitForBytes() {
  m_sent = true;
  m_phase.start(m_limits.receive);
}

void HttpExchange::receive() {
  waitForBytes();
  if (m_takeBody) return takePiece();
  m_body += m_reply->readAll();
  // Zero if the server announces nothing, so then only the gathered size counts. With the default
  // limit of 67108864 bytes, an announced 100000000 ends the request at the first piece, as a
  // success with an empty body.
  const qint64 announced = m_reply->header(QNetworkRequest::ContentLengthHeader).toLongLong();
  if (std::max<qint64>(m_body.size(), announced) <= m_limits.body) return;
  m_body.clear();
  m_answer.succeed(response());
  m_reply->abort();
}

void HttpExchange::takePiece() {
  // The abort below leads through finish back to this method, and a taker that has refused or
  // thrown must not be called again.
  if (m_answer.isReady()) return;
  const QByteArray piece = m_reply->readAll();
  if (piece.isEmpty()) return;
  const HttpResponse head = response();
  try {
    if (m_takeBody(head, piece)) return;
    m_answer.succeed(head);
  } catch (...) {
    m_answer.settle({.failure = std::current_exception()});
  }
  m_reply->abort();
}

void HttpExchange::finish() {
  // Hands over what is left in the buffer, so that the taker has had the whole body before the
  // answer is settled.
  if (m_takeBody) takePiece();
  if (!isAnswered(*m_reply)) return m_answer.fail(HttpFailure(facts()));
  m_body += m_reply->readAll();
  // From 400 on Qt's error only repeats the status and the body is kept. Below that it means that
  // the content can't be used; a 307 or 308 let through by isAnswered loses its body here too.
  const bool isBroken = m_reply->error() != QNetworkReply::NoError && response().status < 400;  // compressed wrongly
  if (isBroken) m_body.clear();
  m_answer.succeed(response());
}

void HttpExchange::timeOut(std::chrono::milliseconds limit) {
  NetworkFailure failure = limits();
  failure.kind = ApiNetworkFailure::timeout;
  // The limit of the whole is also reported under the phase it struck in: a body that trickles on
  // past the default 20 s gives a receive timeout with timeoutMs 20000.
  failure.timeoutPhase = m_sent ? ApiNetworkTimeoutPhase::receive : ApiNetworkTimeoutPhase::connect;
  failure.clientErrorType =
      nameOf(m_sent ? HttpClientErrorCategory::receiveTimeout : HttpClientErrorCategory::connectionTimeout);
  failure.timeoutMs = limit.count();
  stop(failure);
}

void HttpExchange::cancel() {
  NetworkFailure failure = limits();
  failure.kind = ApiNetworkFailure::cancelled;
  failure.clientErrorType = nameOf(HttpClientErrorCategory::cancel);
  stop(failure);
}

void HttpExchange::stop(const NetworkFailure &failure) {
  m_answer.fail(HttpFailure(failure));
  if (m_reply) m_reply->abort();
}

HttpResponse HttpExchange::response() const {
  return {.url = m_reply->url(),
          .status = m_reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt(),
          .headers = m_reply->rawHeaderPairs(),
          .body = m_body};
}

NetworkFailure HttpExchange::limits() const {
  return {.connectTimeoutMs = m_limits.connect.count(),
          .sendTimeoutMs = m_limits.send.count(),
          .receiveTimeoutMs = m_limits.receive.count()};
}

NetworkFailure HttpExchange::facts() const {
  NetworkFailure failure = limits();
  failure.kind = kindOf(*m_reply);
  failure.clientErrorType = nameOf(HttpClientErrorCategory::connectionError);
  if (failure.kind == ApiNetworkFailure::tls) failure.tlsReason = reasonOf(m_certificateErrors);
  // A certificate error counts as before sending only while m_sent is false. A request with an
  // empty body starts with m_sent true and so never claims it.
  failure.preSendCertificateFailure = !m_certificateErrors.isEmpty() && !m_sent;
  return failure;
}
