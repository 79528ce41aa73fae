#pragma once

#include <QTimer>

#include "clock.h"
#include "services.h"
#include "waiting.h"

// Repeats a refresh while the window is in use and somebody is signed in, for the first time at once. After failures it
// waits longer.
class PagePollEntry : public QObject {
  Q_OBJECT
 public:
  // Tells whether it succeeded. One that ends with SupersededRequest counts as neither.
  using Refresh = std::function<QCoro::Task<bool>()>;

  struct Rules {
    std::chrono::seconds interval;
    bool isDueOnReturn = false;  // to the window, however short ago the last one was
    // Who waits for it learns from its failure that there is no network. Once there is one again, it is due.
    bool isSeen = false;
    Clock now = &std::chrono::system_clock::now;
  };

  PagePollEntry(const Services &services, Refresh refresh, Rules rules);

  // From the next refresh on.
  void setInterval(std::chrono::seconds interval) { m_rules.interval = interval; }
  // Now, or as soon as somebody looks. One that is running is too old by then.
  void restart();

  static std::chrono::seconds jitterSeconds();  // so that not all programs ask at once

 private:
  void follow();
  void wait();
  QCoro::Task<> run();

  const Services m_services;
  const Refresh m_refresh;
  Rules m_rules;
  QTimer m_timer;
  std::chrono::system_clock::time_point m_dueAt;
  int m_failureLevel = 0;
  bool m_isActive = false;
  bool m_hasNetwork = true;
  bool m_isRunning = false;
  StillWanted m_runs;
};
