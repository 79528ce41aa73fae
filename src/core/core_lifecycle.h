#pragma once

#include <QString>
#include <optional>

#include "failures.h"

// The vocabulary of the core's start and end.

enum class LifecycleTarget { running, restarted, stopped, closed };

// What became of a request: it was the latest, or a later one wanted the same or something else.
enum class CoreLifecycleOutcome { applied, coalesced, superseded };

enum class DesktopCorePhase { idle, starting, running, stopping, failed, closed };

// One process of the core with its connection.
struct CoreSession {
  QString token;  // names it in reports
  qint64 processId = 0;
  std::optional<int> connection;
};

struct CoreLifecycleResult {
  int revision = 0;  // counts the requests
  CoreLifecycleOutcome outcome = CoreLifecycleOutcome::applied;
  std::optional<CoreSession> session;  // if the core runs
};

// The core could not be started or ended, or ended by itself.
class DesktopCoreFailure : public Failure {
 public:
  DesktopCoreFailure(const QString &code, DesktopCorePhase phase, int revision,
                     const std::optional<CoreSession> &session = {}, std::exception_ptr cause = {});

  DesktopCorePhase phase;
  int revision;
  std::exception_ptr cause;
};

// What the event log keeps of a request.
Json lifecycleResultFields(const char *operation, qint64 elapsed, const CoreLifecycleResult &result);
Json lifecycleFailureFields(const char *operation, qint64 elapsed, const std::exception_ptr &failure);
