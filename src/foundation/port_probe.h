#pragma once

#include <QCoroTask>
#include <QHostAddress>
#include <chrono>

#include "json.h"
#include "waiting.h"

// Small questions to the network: does a local port answer, does a host name resolve.

enum class LocalPortProbeStatus { ready, invalidPort, timedOut, cancelled };

struct LocalPortAttempt {
  bool ok = false;
  std::optional<QString> errorType;  // socket_exception, timeout or probe_error
  std::optional<int> osErrorCode;
};

struct LocalPortProbeResult {
  LocalPortProbeStatus status = LocalPortProbeStatus::ready;
  int port = 0;
  int attempts = 0;
  std::chrono::milliseconds elapsed{0};
  std::optional<QString> lastErrorType;
  std::optional<int> lastOsErrorCode;
};

struct LocalPortProbeLimits {
  std::chrono::milliseconds total = std::chrono::seconds(5);
  std::chrono::milliseconds attempt{350};
  std::chrono::milliseconds pause{200};
};

// The result as fields of an event.
Json eventFields(const LocalPortProbeResult &result);

// Tries until 127.0.0.1 accepts a connection on the port, time is up or the caller has lost interest. Never fails.
QCoro::Task<LocalPortProbeResult> probeLocalPortReadiness(int port, Wanted wanted, LocalPortProbeLimits limits = {});

QCoro::Task<LocalPortAttempt> probeLocalPortOnce(int port, std::chrono::milliseconds limit);

// Whether 127.0.0.1 accepts a connection on the port within 2 s.
QCoro::Task<bool> isLocalPortReachable(int port);

// False for a refused connection; fails when the answer can't be known.
QCoro::Task<bool> isLoopbackListenerActive(QHostAddress address, int port);

// Those of any family, known within 3 s; else none.
QCoro::Task<QList<QHostAddress>> resolveHost(QString host);
// Whether the name has any.
QCoro::Task<bool> isHostResolvable(QString host);
