#pragma once

#include <QTimer>

#include "core_api.h"

struct AppState;

// While the connection runs: how long it has, and each second how much flows. By that it learns whether the core still
// answers.
class RunningClock : public QObject {
  Q_OBJECT
 public:
  // Not the time of day, which the user may change meanwhile. On a Mac this one goes on while the computer sleeps.
  using Time = std::chrono::steady_clock::time_point;

  RunningClock(AppState &state, const CoreApi &api, std::function<Time()> now = &std::chrono::steady_clock::now);

  void start();
  void stop();

  // Empties the figures of the connection that has ended.
  void resetTraffic();

 signals:
  void answered();
  void unanswered();

 private:
  void tick();
  QCoro::Task<> updateTraffic();

  AppState &m_state;
  const CoreApi &m_api;
  const std::function<Time()> m_now;
  Time m_runningSince;
  QTimer m_timer;
  StillWanted m_runs;
  Wanted m_run;
  bool m_isAsking = false;
};
