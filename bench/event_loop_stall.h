#pragma once

#include <QElapsedTimer>
#include <QTimer>

// The longest time for which the event loop stood still while this lived, in milliseconds; a picture has 16.
class EventLoopStall {
 public:
  EventLoopStall() {
    m_turns.setTimerType(Qt::PreciseTimer);
    m_turns.callOnTimeout([this] { m_longest = std::max(m_longest, m_sinceTurn.restart()); });
    m_turns.start(1);
    m_sinceTurn.start();
  }

  double longest() const { return double(m_longest); }

 private:
  QTimer m_turns;
  QElapsedTimer m_sinceTurn;
  qint64 m_longest = 0;
};
