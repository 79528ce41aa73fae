#pragma once

#include <QCoroFuture>
#include <QCoroTask>
#include <QtConcurrentRun>
#include <future>

// Runs a function that computes long or waits for the disk on a thread of the pool, and gives its result to the caller
// on the caller's own thread. What the function throws arrives as it was thrown, with its type. (Awaiting
// QtConcurrent::run itself would give a QUnhandledException instead.)
//
//   const QString document = co_await onWorker([inputs] { return generateDocument(inputs); });
//
// The function holds copies of what it needs, since the event loop goes on meanwhile.
template <class Function>
QCoro::Task<std::invoke_result_t<Function>> onWorker(Function function,
                                                     QThreadPool *pool = QThreadPool::globalInstance()) {
  std::packaged_task<std::invoke_result_t<Function>()> job(std::move(function));
  auto result = job.get_future();
  co_await QtConcurrent::run(pool, [&job] { job(); });
  co_return result.get();
}
