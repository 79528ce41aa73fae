#pragma once

#include <QString>
#include <QTimer>
#include <chrono>
#include <map>

#include "waiting.h"

// Runs an action once its key has been quiet for a while; of several calls in a row only the last one's action runs.
template <class Key = QString>
class Debouncer {
 public:
  void call(const Key &key, std::function<void()> action,
            std::chrono::milliseconds delay = std::chrono::milliseconds(600)) {
    QTimer::singleShot(delay, [stillWanted = m_calls[key].begin(), action = std::move(action)] {
      if (stillWanted()) action();
    });
  }
  void cancel(const Key &key) { m_calls.erase(key); }

 private:
  std::map<Key, StillWanted> m_calls;
};

// Runs an action at most once in a while for each key; calls in between are dropped, also those of the action itself.
template <class Key = QString>
class Throttler {
 public:
  // Runs the action after the delay, or with `leading` at once. Answers true when the call was dropped.
  bool call(const Key &key, std::function<void()> action,
            std::chrono::milliseconds delay = std::chrono::milliseconds(600), bool leading = false) {
    if (m_calls.contains(key)) return true;
    QTimer::singleShot(delay, [=, this, stillWanted = m_calls[key].begin()] {
      if (stillWanted() && !leading) action();
      if (stillWanted()) m_calls.erase(key);
    });
    if (leading) action();  // last, since it may fail
    return false;
  }
  void cancel(const Key &key) { m_calls.erase(key); }

 private:
  std::map<Key, StillWanted> m_calls;
};
