#include "local_port_probes.h"

#include <QElapsedTimer>

#include "http_client.h"

using namespace std::chrono_literals;

static ProxyRule through(int port) {
  return [port](const QUrl &) { return QNetworkProxy(QNetworkProxy::HttpProxy, "127.0.0.1", quint16(port)); };
}

QCoro::Task<bool> probeInternetThroughProxy(int port, QStringList addresses) {
  HttpClient client(through(port));
  for (const QString &address : addresses) {
    HttpRequest request{.url = address, .limits = {.connect = 4s, .receive = 5s, .whole = 15s}};
    const auto answered = co_await outcomeOf(client.send(request));
    if (answered.value && answered.value->status >= 200 && answered.value->status <= 399) co_return true;
  }
  co_return false;
}

static NetworkDiagnosticHttpFailure kindOf(const std::exception_ptr &failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const HttpFailure &known) {
    if (known.facts.kind == ApiNetworkFailure::timeout) return NetworkDiagnosticHttpFailure::timeout;
    if (known.facts.kind == ApiNetworkFailure::tls) return NetworkDiagnosticHttpFailure::tls;
  } catch (const std::exception &) {
  }
  return NetworkDiagnosticHttpFailure::network;
}

QCoro::Task<HttpsProbeResult> probeYouTubeHttps(int port, QString address) {
  HttpClient client(through(port));
  QElapsedTimer time;
  time.start();
  // What stands on the page doesn't matter.
  HttpRequest request{.url = address,
                      .limits = {.connect = 8s, .receive = 8s, .whole = 8s},
                      .takeBody = [](const HttpResponse &, const QByteArray &) { return false; }};
  const auto answered = co_await outcomeOf(client.send(request));
  if (answered.failure) co_return HttpsProbeResult{.failure = kindOf(answered.failure)};
  HttpsProbeResult result{.status = answered.value->status, .latency = time.elapsed()};
  if (!answered.value->isSuccess()) result.failure = NetworkDiagnosticHttpFailure::http;
  co_return result;
}
