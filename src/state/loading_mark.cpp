#include "loading_mark.h"

using namespace std::chrono_literals;

LoadingMark::LoadingMark() {
  m_shortest.setSingleShot(true);
  m_shortest.setInterval(1s);
  connect(&m_shortest, &QTimer::timeout, this, [this] {
    if (m_stopped) set(false);
  });
}

void LoadingMark::start() {
  m_stopped = false;
  m_shortest.start();
  set(true);
}

void LoadingMark::stop() {
  m_stopped = true;
  if (!m_shortest.isActive()) set(false);
}
