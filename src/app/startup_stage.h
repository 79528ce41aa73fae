#pragma once

#include "failures.h"
#include "time_limit.h"

[[noreturn]] void throwStageError(const QString &stage, std::chrono::seconds limit, const std::exception_ptr &cause);

// Runs one stage of the start. Whatever goes wrong is thrown as a StartupStageError that names the stage.
template <class Function>
std::invoke_result_t<Function> runStage(QString name, std::chrono::seconds limit, Function action) {
  auto outcome = co_await outcomeOf(withTimeLimit(action(), limit));
  if (outcome.failure) throwStageError(name, limit, outcome.failure);
  co_return outcome.get();
}
