#pragma once

#include <QTimer>

#include "live_state.h"
#include "retry_timer.h"
#include "services.h"
#include "waiting.h"

// The half of a page that works only while somebody looks at it: the page is shown, the window in use, the program not
// in offline mode and the account still the same. Without a network it works too, and fails: the user learns why.
//
//   AutoRefreshPageState m_page{services, PageLabel::orders, {.load = [this](Wanted wanted) { return load(wanted); },
//                                                             .reset = [this] { forget(); }}};
class AutoRefreshPageState : public QObject {
  Q_OBJECT
 public:
  struct Work {
    // Each time somebody comes to the page, again once he is back if he left it before the end, and once there is a
    // network again. The page itself tells of what fails; it is tried again until it works.
    std::function<QCoro::Task<>(Wanted wanted)> load;
    // Another account, or the change to offline mode and back: what was loaded no longer counts.
    std::function<void()> reset = [] {};
    std::chrono::milliseconds pause = std::chrono::seconds(5);  // before the first new try
  };
  AutoRefreshPageState(const Services &services, PageLabel page, Work work);

  // Now, or as soon as somebody looks.
  void requestReload();

  bool canLoad() const;
  // What loads now had failed, and nobody asked for it: the page goes on to tell of the failure.
  bool isRetrying() const { return m_isRetrying; }
  // What the page tells, which knows whether it is busy and whether it has anything to show: also while it waits for
  // its turn.
  bool isLoading(bool isBusy, bool isSettled) const { return (isBusy && !m_isRetrying) || !isSettled; }
  // Until the page is left, or belongs to somebody else.
  Wanted whileLookedAt() const { return m_whileLookedAt; }

 private:
  void follow();
  void followNetwork();
  void startAnew();
  QCoro::Task<> run();
  void retry();

  const Services m_services;
  const PageLabel m_page;
  const Work m_work;
  bool m_isDue = true;
  bool m_hadNetwork = true;
  bool m_isRetrying = false;
  int m_running = 0;
  QTimer m_soon;
  StillWanted m_visits;
  Wanted m_whileLookedAt = m_visits.begin();
  RetryTimer m_retry{m_work.pause, [this] { retry(); }};
  Existence m_exists;
};
