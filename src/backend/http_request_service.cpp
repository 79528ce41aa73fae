/*
 * Puts a User-Agent header and fixed connect, send and receive limits on a copy of each request,
 * then passes it to one of two clients.
 */
#include "http_request_service.h"

using namespace std::chrono_literals;

constexpr const char *browser =
    "Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/120.0.0.0 Safari/537.36";

static HttpRequest with(HttpRequest request, const QByteArray &userAgent, std::chrono::seconds connect,
                        std::chrono::seconds receive) {
  // Appended, so a User-Agent that the caller has set isn't replaced. The limits for the whole and
  // for the body stay the caller's.
  request.headers.emplaceBack("User-Agent", userAgent);
  request.limits.connect = request.limits.send = connect;
  request.limits.receive = receive;
  return request;
}

QCoro::Task<HttpResponse> HttpRequestService::sendDirect(HttpRequest request) {
  return m_direct.send(with(request, browser, 4s, 8s));
}

QCoro::Task<HttpResponse> HttpRequestService::sendIpCheck(HttpRequest request) {
  return m_connected.send(with(request, browser, 10s, 10s));
}

QCoro::Task<HttpResponse> HttpRequestService::sendProxied(HttpRequest request) {
  return m_connected.send(with(request, m_userAgent().toUtf8(), 5s, 10s));
}
