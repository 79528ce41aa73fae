#pragma once

#include "http_client.h"

// Requests to the outside world that don't go to the backend, each in the manner that its kind needs. Of the request's
// own limits only that of the whole counts.
class HttpRequestService {
 public:
  // How the program names itself at the moment.
  using UserAgent = std::function<QString()>;

  HttpRequestService(HttpClient &direct, HttpClient &connected, UserAgent userAgent)
      : m_direct(direct), m_connected(connected), m_userAgent(std::move(userAgent)) {}

  // As a browser, past the core.
  QCoro::Task<HttpResponse> sendDirect(HttpRequest request);
  // As a browser, through the core if it runs: what the answer tells of the address is then the exit's.
  QCoro::Task<HttpResponse> sendIpCheck(HttpRequest request);
  // As the program, through the core if it runs.
  QCoro::Task<HttpResponse> sendProxied(HttpRequest request);

 private:
  HttpClient &m_direct;
  HttpClient &m_connected;
  UserAgent m_userAgent;
};
