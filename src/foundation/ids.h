#pragma once

#include "clock.h"

// Makes the ids of profiles, rules and scripts. They grow with time: milliseconds since 2024, and a number for those
// made within the same millisecond.
class IdGenerator {
 public:
  explicit IdGenerator(Clock clock = &std::chrono::system_clock::now) : m_clock(std::move(clock)) {}

  // Throws std::invalid_argument when the clock has gone back: the id might exist already.
  qint64 nextId();

 private:
  qint64 millisecond() const;

  Clock m_clock;
  qint64 m_lastMillisecond = -1;
  int m_sequence = 0;
};
