#pragma once

#include <QTimer>
#include <chrono>
#include <stdexcept>

#include "shared_result.h"

// A wait that took longer than its limit.
class TimedOut : public std::runtime_error {
 public:
  explicit TimedOut(std::chrono::milliseconds limit, const QString &message = {})
      : std::runtime_error(
            (message.isEmpty() ? QStringLiteral("no result within %1 ms").arg(limit.count()) : message).toStdString()),
        limit(limit) {}

  std::chrono::milliseconds limit;
};

// Gives the task's result, or throws TimedOut. A task that took too long runs on, and nobody hears how it ends.
template <class T>
QCoro::Task<T> withTimeLimit(QCoro::Task<T> task, std::chrono::milliseconds limit, QString message = {}) {
  const SharedResult<T> result(std::move(task));
  QTimer timer;
  timer.setSingleShot(true);
  QObject::connect(&timer, &QTimer::timeout, [=] { result.fail(TimedOut(limit, message)); });
  timer.start(std::max(limit, std::chrono::milliseconds(0)));  // one with a negative time never ends
  co_return co_await result.join();
}
