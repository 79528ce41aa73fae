#pragma once

#include "waiting.h"

// Keeps a button busy while what it began takes its time, also if that fails:
//
//   const auto saved = co_await m_saving.during(m_exists, save());
//   if (saved.failure) …
class BusyMark {
 public:
  // Tells the view, if it shows that, that it begins or ends.
  explicit BusyMark(std::function<void()> changed = [] {}) : m_changed(std::move(changed)) {}

  operator bool() const { return m_count > 0; }

  template <class T>
  QCoro::Task<Outcome<T>> during(Wanted wanted, QCoro::Task<T> task) {
    const Wanted exists = m_exists;
    count(1);
    Outcome<T> outcome = co_await outcomeOf(std::move(task));
    throwIfUnwanted(exists);
    count(-1);
    throwIfUnwanted(wanted);
    co_return outcome;
  }

 private:
  void count(int more) {
    m_count += more;
    m_changed();
  }

  const std::function<void()> m_changed;
  int m_count = 0;
  Existence m_exists;
};
