#include "streaming_probe_runner.h"

#include <QCoroTimer>

#include "http_request_service.h"

using namespace std::chrono_literals;

using enum StreamingUnlockStatus;

constexpr int attempts = 2;
constexpr qsizetype workers = 2;
constexpr qsizetype bodyLimit = 512 * 1024;

static QCoro::Task<> work(const StreamingProbeRunner &runner, std::shared_ptr<QList<StreamingPlatform>> waiting,
                          std::function<void(const StreamingProbeResult &)> onResult) {
  while (!waiting->isEmpty()) onResult(co_await runner.probeService(waiting->takeFirst()));
}

QCoro::Task<> StreamingProbeRunner::probeAll(QList<StreamingPlatform> platforms,
                                             std::function<void(const StreamingProbeResult &)> onResult) const {
  const auto waiting = std::make_shared<QList<StreamingPlatform>>(platforms);
  std::vector<QCoro::Task<>> tasks;
  for (qsizetype i = 0; i < std::min(workers, platforms.size()); ++i) tasks.push_back(work(*this, waiting, onResult));
  for (QCoro::Task<> &task : tasks) co_await task;
}

// A front page that answers proves little if the deeper one can't be reached.
QCoro::Task<StreamingProbeResult> StreamingProbeRunner::probeService(StreamingPlatform platform) const {
  std::optional<StreamingProbeResult> before;
  for (const QUrl &address : streamingProbeAddresses(platform, m_services.value(platform))) {
    StreamingProbeResult result = co_await probeAddress(platform, address);
    if (before) {
      if (result.status == failed) {
        result.status = reachable;
        result.region = before->region.isEmpty() ? result.region : before->region;
      } else if (result.region.isEmpty()) {
        result.region = before->region;
      }
    } else if (result.status == failed || result.status == restricted) {
      co_return result;
    }
    before = result;
  }
  co_return *before;
}

QCoro::Task<StreamingProbeResult> StreamingProbeRunner::probeAddress(StreamingPlatform platform, QUrl address) const {
  for (int attempt = 1;; ++attempt) {
    const StreamingProbeResult result = co_await probeOnce(platform, address);
    if (result.status != failed || attempt == attempts) co_return result;
    co_await QCoro::sleepFor(m_pause);
  }
}

QCoro::Task<StreamingProbeResult> StreamingProbeRunner::probeOnce(StreamingPlatform platform, QUrl address) const {
  const auto response = co_await outcomeOf(m_fetch(address));
  if (response.failure)
    co_return StreamingProbeResult{.platform = platform, .reason = streamingFailureReason(response.failure)};
  co_return classifyStreamingResponse(platform, m_services.value(platform).domain, *response.value);
}

QCoro::Task<StreamingProbeResponse> fetchStreamingPage(HttpRequestService &http, QUrl address) {
  const auto beginning = std::make_shared<QByteArray>();
  const auto take = [beginning](const HttpResponse &, const QByteArray &piece) {
    *beginning += piece.left(bodyLimit - beginning->size());
    return beginning->size() < bodyLimit;
  };
  const HttpRequest request{.url = address, .limits = {.whole = 12500ms}, .followsRedirects = true, .takeBody = take};
  const HttpResponse answer = co_await http.sendProxied(request);
  co_return StreamingProbeResponse{answer.status, QString::fromUtf8(*beginning), answer.url};
}
