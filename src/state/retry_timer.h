#pragma once

#include <QTimer>

// Asks again what has become of something, or tries again what has failed. The pause before it doubles with each
// failure in a row, up to half a minute.
class RetryTimer {
 public:
  RetryTimer(std::chrono::milliseconds pause, std::function<void()> ask) : m_pause(pause) {
    m_timer.setSingleShot(true);
    m_timer.callOnTimeout(std::move(ask));
  }

  void start() {
    m_timer.start(
        std::min<std::chrono::milliseconds>(m_pause * (1 << std::min(m_failures, 4)), std::chrono::seconds(30)));
  }
  void stop() { m_timer.stop(); }

  // How the latest question or try ended.
  void note(bool hasFailed) { m_failures = hasFailed ? m_failures + 1 : 0; }
  int failures() const { return m_failures; }  // in a row

 private:
  const std::chrono::milliseconds m_pause;
  QTimer m_timer;
  int m_failures = 0;
};
