#pragma once

#include <QTimer>

#include "window_activity.h"

// Tells repeating animations to stop while nobody can see them, from five seconds after the window went away.
class RenderPauseController : public QObject {
  Q_OBJECT
 public:
  explicit RenderPauseController(const WindowActivity &activity);

  // Lets the effect of a click in the tray menu be drawn.
  void nudge();

  Provider<bool> pausedProvider;

 private:
  const WindowActivity &m_activity;
  QTimer m_delay;
};
