#pragma once

#include <QCoroTask>
#include <chrono>

#include "streaming_rules.h"

// Asks services whether they work by the node in use.
class StreamingProbeRunner {
 public:
  // One page. What it throws is a failure to reach it.
  using Fetch = std::function<QCoro::Task<StreamingProbeResponse>(QUrl address)>;
  using Services = OrderedMap<StreamingPlatform, Deployment::StreamingService>;

  StreamingProbeRunner(Services services, Fetch fetch, std::chrono::milliseconds pause = std::chrono::milliseconds(350))
      : m_services(std::move(services)), m_fetch(std::move(fetch)), m_pause(pause) {}

  // Two at a time. Each result is told as soon as it is known.
  QCoro::Task<> probeAll(QList<StreamingPlatform> platforms,
                         std::function<void(const StreamingProbeResult &)> onResult) const;
  // Never fails.
  QCoro::Task<StreamingProbeResult> probeService(StreamingPlatform platform) const;

 private:
  QCoro::Task<StreamingProbeResult> probeAddress(StreamingPlatform platform, QUrl address) const;
  QCoro::Task<StreamingProbeResult> probeOnce(StreamingPlatform platform, QUrl address) const;

  const Services m_services;
  const Fetch m_fetch;
  const std::chrono::milliseconds m_pause;
};

class HttpRequestService;

// Reads no more than the beginning of a page.
QCoro::Task<StreamingProbeResponse> fetchStreamingPage(HttpRequestService &http, QUrl address);
