#pragma once

#include <QScopeGuard>

#include "shared_result.h"
#include "waiting.h"

// Runs tasks one after another, in the order in which they were asked for. A failed task doesn't stop the next one.
// What still waits when the queue is gone never starts, and its caller gets a SupersededRequest.
// A task that awaits another one of its own queue waits for ever.
//
// One queue for each key is a std::map<Key, SerialTaskQueue>.
class SerialTaskQueue {
 public:
  SerialTaskQueue() { m_last.succeed(); }
  Q_DISABLE_COPY_MOVE(SerialTaskQueue)

  // Calls the function once all tasks before it have ended, and gives the result of its task.
  template <class Function>
  std::invoke_result_t<Function> run(Function function) {
    const SharedResult<> before = std::exchange(m_last, SharedResult<>());
    return runAfter(before, m_last, m_exists, std::move(function));
  }

 private:
  template <class Function>
  static std::invoke_result_t<Function> runAfter(SharedResult<> before, SharedResult<> ended, Wanted queueExists,
                                                 Function function) {
    const auto startNext = qScopeGuard([&] { ended.succeed(); });
    co_await before.join();
    throwIfUnwanted(queueExists);
    co_return co_await function();
  }

  SharedResult<> m_last;
  Existence m_exists;
};
