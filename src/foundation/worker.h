#pragma once

#include <QThreadPool>

#include "shared_result.h"

// Runs a function that computes long or waits for the disk on a thread of the pool, and gives its result to the caller
// on the caller's own thread: always from its event loop, however fast the function is. What the function throws
// arrives as it was thrown, with its type.
//
//   const QString document = co_await onWorker([inputs] { return generateDocument(inputs); });
//
// The function holds copies of what it needs, since the event loop goes on meanwhile.
template <class Function>
QCoro::Task<std::invoke_result_t<Function>> onWorker(Function function,
                                                     QThreadPool *pool = QThreadPool::globalInstance()) {
  Outcome<std::invoke_result_t<Function>> outcome;
  const SharedResult<> ended;
  pool->start([&outcome, &function, ended] {
    outcome = outcomeOf(function);
    QMetaObject::invokeMethod(
        QCoreApplication::instance(), [ended] { ended.succeed(); }, Qt::QueuedConnection);
  });
  co_await ended.join();
  co_return std::move(outcome).get();
}
