#include "startup_stage.h"

void throwStageError(const QString &stage, std::chrono::seconds limit, const std::exception_ptr &cause) {
  try {
    std::rethrow_exception(cause);
  } catch (const StartupStageError &) {
    throw;
  } catch (const TimedOut &timeout) {
    if (timeout.limit == limit) throw StartupStageError(stage, limit);
    throw StartupStageError(stage, cause);
  } catch (...) {
    throw StartupStageError(stage, cause);
  }
}
