#pragma once

#include <QUrl>

#include "deployment.h"

// What the answers of streaming and AI services mean.

enum class StreamingUnlockStatus { unlocked, restricted, reachable, failed };
enum class StreamingUnlockFailureReason { network, service, timeout };

struct StreamingProbeResult {
  StreamingPlatform platform = StreamingPlatform::netflix;
  StreamingUnlockStatus status = StreamingUnlockStatus::failed;
  QString region = {};  // "HK"; empty if the answer doesn't tell
  std::optional<StreamingUnlockFailureReason> reason = {};
  bool operator==(const StreamingProbeResult &) const = default;
};

struct StreamingProbeResponse {
  int status = 0;
  QString body = {};
  QUrl address = {};  // after all redirects
};

// The front page first, and for some services a deeper page that only an unrestricted user gets.
QList<QUrl> streamingProbeAddresses(StreamingPlatform platform, const Deployment::StreamingService &service);

// The domain is that of the service, as its addresses contain it.
StreamingProbeResult classifyStreamingResponse(StreamingPlatform platform, const QString &domain,
                                               const StreamingProbeResponse &response);

StreamingUnlockFailureReason streamingFailureReason(const std::exception_ptr &failure);
