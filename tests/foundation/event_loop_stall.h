#pragma once

#include <ctime>

#include <QElapsedTimer>
#include <QTimer>

// The longest turn of the event loop while this lived, in milliseconds; a picture has 16. Where other programs disturb,
// the processor time of the busiest turn tells more.
class EventLoopStall {
 public:
  EventLoopStall() {
    m_turns.setTimerType(Qt::PreciseTimer);
    m_turns.callOnTimeout([this] {
      m_longest = std::max(m_longest, m_sinceTurn.restart());
      const double used = processorTime();
      m_busiest = std::max(m_busiest, used - std::exchange(m_used, used));
    });
    m_turns.start(1);
    m_sinceTurn.start();
  }

  double longest() const { return double(m_longest); }
  double busiest() const { return m_busiest; }

 private:
  static double processorTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
  }

  QTimer m_turns;
  QElapsedTimer m_sinceTurn;
  qint64 m_longest = 0;
  double m_used = processorTime(), m_busiest = 0;
};
