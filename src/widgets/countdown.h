#pragma once

#include <QTimer>

// The seconds until something can be done again, as a CountdownButton shows them.
class Countdown {
 public:
  // Tells the view of each.
  explicit Countdown(std::function<void()> changed, std::chrono::milliseconds second = std::chrono::seconds(1)) {
    m_timer.setInterval(second);
    m_timer.callOnTimeout([this, changed] {
      if (--m_secondsLeft == 0) m_timer.stop();
      changed();
    });
  }

  int secondsLeft() const { return m_secondsLeft; }
  operator bool() const { return m_secondsLeft > 0; }

  void start(int seconds) {
    m_secondsLeft = seconds;
    m_timer.start();
  }

 private:
  QTimer m_timer;
  int m_secondsLeft = 0;
};
