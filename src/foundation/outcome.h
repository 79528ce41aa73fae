#pragma once

#include <QCoroTask>
#include <concepts>
#include <exception>
#include <optional>
#include <variant>

// What a task or a function ended with: a value or a failure. With it code can wait after a failure, which a catch
// block can't:
//
//   const auto outcome = co_await outcomeOf(writeSettings());
//   co_await unlock();
//   co_return outcome.get();
template <class T = void>
struct Outcome {
  using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

  std::optional<Value> value;
  std::exception_ptr failure;

  // The value; a failure is thrown.
  T get() const & {
    if (failure) std::rethrow_exception(failure);
    if constexpr (!std::is_void_v<T>) return *value;
  }
  T get() && {
    if (failure) std::rethrow_exception(failure);
    if constexpr (!std::is_void_v<T>) return std::move(*value);
  }
};

template <std::invocable Function>
auto outcomeOf(Function &&function) {
  Outcome<std::invoke_result_t<Function>> outcome;
  try {
    if constexpr (std::is_void_v<std::invoke_result_t<Function>>) {
      function();
      outcome.value.emplace();
    } else {
      outcome.value = function();
    }
  } catch (...) {
    outcome.failure = std::current_exception();
  }
  return outcome;
}

template <class T>
QCoro::Task<Outcome<T>> outcomeOf(QCoro::Task<T> task) {
  Outcome<T> outcome;
  try {
    if constexpr (std::is_void_v<T>) {
      co_await task;
      outcome.value.emplace();
    } else {
      outcome.value = co_await task;
    }
  } catch (...) {
    outcome.failure = std::current_exception();
  }
  co_return outcome;
}
