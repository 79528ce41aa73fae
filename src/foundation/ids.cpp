#include "ids.h"

#include <stdexcept>

constexpr qint64 startOf2024 = 1'704'067'200'000;
constexpr qint64 worker = 1;
constexpr int sequenceBits = 12;
constexpr int workerBits = 10;

qint64 IdGenerator::nextId() {
  qint64 now = millisecond();
  if (now < m_lastMillisecond)
    throw std::invalid_argument("Clock moved backwards. Refusing to generate id for " +
                                std::to_string(m_lastMillisecond - now) + " milliseconds");

  m_sequence = now == m_lastMillisecond ? (m_sequence + 1) % (1 << sequenceBits) : 0;
  const bool usedUp = now == m_lastMillisecond && m_sequence == 0;
  while (usedUp && now <= m_lastMillisecond) now = millisecond();

  m_lastMillisecond = now;
  return (now - startOf2024) << (workerBits + sequenceBits) | worker << sequenceBits | m_sequence;
}

qint64 IdGenerator::millisecond() const {
  return std::chrono::floor<std::chrono::milliseconds>(m_clock().time_since_epoch()).count();
}
