#pragma once

#include <QCoreApplication>
#include <memory>
#include <vector>

#include "outcome.h"

// A result that any number of callers can wait for, each of them getting the value or the failure for itself. It comes
// from a task, or by hand: from an answer that arrives, a dialog that closes. Copies stand for the same result.
template <class T = void>
class SharedResult {
 public:
  using Value = typename Outcome<T>::Value;

  SharedResult() = default;
  explicit SharedResult(QCoro::Task<T> task) { follow(*this, std::move(task)); }

  // Only the first call counts. Those who wait go on from the event loop, never from within this call.
  void succeed(Value value = {}) const { settle({.value = std::move(value)}); }
  template <class Failure>
  void fail(Failure failure) const {
    settle({.failure = std::make_exception_ptr(std::move(failure))});
  }
  void settle(Outcome<T> outcome) const {
    if (isReady()) return;
    m_state->outcome = std::move(outcome);
    for (const auto waiting : std::exchange(m_state->waiting, {}))
      QMetaObject::invokeMethod(
          QCoreApplication::instance(), [waiting] { waiting.resume(); }, Qt::QueuedConnection);
  }

  bool isReady() const { return m_state->outcome.has_value(); }
  QCoro::Task<T> join() const { return wait(m_state); }

 private:
  struct State {
    std::optional<Outcome<T>> outcome;
    std::vector<std::coroutine_handle<>> waiting;
  };
  struct UntilReady {
    State &state;
    bool await_ready() const { return state.outcome.has_value(); }
    void await_suspend(std::coroutine_handle<> waiting) const { state.waiting.push_back(waiting); }
    void await_resume() const {}
  };

  static QCoro::Task<T> wait(std::shared_ptr<State> state) {
    co_await UntilReady{*state};
    co_return state->outcome->get();
  }
  static QCoro::Task<> follow(SharedResult result, QCoro::Task<T> task) {
    result.settle(co_await outcomeOf(std::move(task)));
  }

  std::shared_ptr<State> m_state = std::make_shared<State>();
};
