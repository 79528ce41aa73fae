#pragma once

#include <chrono>
#include <functional>
#include <map>

#include "enums.h"
#include "waiting.h"

// Runs an action once its key has been quiet for a while; of several calls in a row only the last one's action runs.
class Debouncer {
 public:
  void call(FunctionTag key, std::function<void()> action,
            std::chrono::milliseconds delay = std::chrono::milliseconds(600));
  void cancel(FunctionTag key) { m_calls.erase(key); }

 private:
  std::map<FunctionTag, StillWanted> m_calls;
};

// Runs an action at most once in a while for each key; calls in between are dropped, also those of the action itself.
class Throttler {
 public:
  // Runs the action after the delay, or with `leading` at once. Answers true when the call was dropped.
  bool call(FunctionTag key, std::function<void()> action,
            std::chrono::milliseconds delay = std::chrono::milliseconds(600), bool leading = false);
  void cancel(FunctionTag key) { m_calls.erase(key); }

 private:
  std::map<FunctionTag, StillWanted> m_calls;
};
