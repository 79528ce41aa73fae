#include "waiting.h"

#include "app_log.h"

QCoro::Task<> detach(QCoro::Task<> task) {
  try {
    co_await task;
  } catch (const std::exception &failure) {
    appLog(QStringLiteral("a detached task failed: ") + failure.what(), LogLevel::error);
  }
}
