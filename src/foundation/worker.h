#pragma once

#include <QCoroFuture>
#include <QCoroTask>
#include <QtConcurrentRun>
#include <future>

namespace worker {

template <class Function>
QCoro::Task<std::invoke_result_t<Function>> run(QThreadPool *pool, Function function) {
  std::packaged_task<std::invoke_result_t<Function>()> job(std::move(function));
  auto result = job.get_future();
  co_await QtConcurrent::run(pool, [&job] { job(); });
  co_return result.get();
}

}  // namespace worker

// Runs a function that computes long or waits for the disk on a thread of the pool, and gives its result to the caller
// on the caller's own thread. What the function throws arrives as it was thrown, with its type. (Awaiting
// QtConcurrent::run itself would give a QUnhandledException instead.)
//
//   const auto generate = [inputs] { return generateDocument(inputs); };
//   const QString document = co_await onWorker(generate);
//
// The function holds copies of what it needs, since the event loop goes on meanwhile.
template <class Function>
auto onWorker(Function &&function, QThreadPool *pool = QThreadPool::globalInstance()) {
  using Job = std::decay_t<Function>;
  static_assert(std::is_lvalue_reference_v<Function> || std::is_trivially_destructible_v<Job>,
                "Put the function into a variable first: GCC 12 destroys the captures of a lambda that stands in a "
                "co_await expression twice. The same goes for a struct made with braces there.");
  return worker::run<Job>(pool, std::forward<Function>(function));
}
