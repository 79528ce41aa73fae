#pragma once

#include <QCoroTask>

#include "outcome.h"

// Lets the event loop run until the task has ended; a failure is thrown. QCoro::waitFor alone would wait for ever then.
template <class T>
T resultOf(QCoro::Task<T> task) {
  return QCoro::waitFor(outcomeOf(std::move(task))).get();
}
