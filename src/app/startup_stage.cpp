#include "startup_stage.h"

#include "failure_as.h"

void throwStageError(const QString &stage, std::chrono::seconds limit, const std::exception_ptr &cause) {
  if (failureAs<StartupStageError>(cause)) std::rethrow_exception(cause);
  const auto *timeout = failureAs<TimedOut>(cause);
  if (timeout && timeout->limit == limit) throw StartupStageError(stage, limit);
  throw StartupStageError(stage, cause);
}
