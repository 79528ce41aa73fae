#include "keyed_timers.h"

#include <QTimer>

void Debouncer::call(FunctionTag key, std::function<void()> action, std::chrono::milliseconds delay) {
  QTimer::singleShot(delay, [stillWanted = m_calls[key].begin(), action = std::move(action)] {
    if (stillWanted()) action();
  });
}

bool Throttler::call(FunctionTag key, std::function<void()> action, std::chrono::milliseconds delay, bool leading) {
  if (m_calls.contains(key)) return true;
  QTimer::singleShot(delay, [=, this, stillWanted = m_calls[key].begin()] {
    if (stillWanted() && !leading) action();
    if (stillWanted()) m_calls.erase(key);
  });
  if (leading) action();  // last, since it may fail
  return false;
}
