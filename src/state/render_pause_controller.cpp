#include "render_pause_controller.h"

#include "app_log.h"

using namespace std::chrono_literals;

RenderPauseController::RenderPauseController(const WindowActivity &activity) : m_activity(activity) {
  m_delay.setSingleShot(true);
  m_delay.setInterval(5s);
  connect(&m_delay, &QTimer::timeout, this, [this] { pausedProvider.set(true); });
  activity.shownProvider.listen(this, [this](bool, bool) { nudge(); });
  pausedProvider.listen(this, [](bool, bool paused) { appLog(paused ? "pause" : "resume"); });
}

void RenderPauseController::nudge() {
  m_delay.stop();
  pausedProvider.set(false);
  if (!m_activity.shownProvider.read()) m_delay.start();
}
