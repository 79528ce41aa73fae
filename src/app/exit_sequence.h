#pragma once

#include <QDeadlineTimer>
#include <functional>

#include "shared_task.h"

// Ends the program in order. "Prepare" gives the computer its network settings back and is the only step that can
// cancel the exit; after it every step runs, and the process ends in any case. It does so once: who has just read what
// stays changed, and asks again, ends the program all the same.
class ExitSequence {
 public:
  using Step = std::function<QCoro::Task<>()>;

  struct Steps {
    std::function<QCoro::Task<>(Wanted wanted)> prepare;
    std::function<bool()> isUserAsked;                // "prepare" waits for him, who may have to fetch somebody
    std::function<void()> callOff;                    // the program goes on, in full, and tells why
    QList<std::pair<const char *, Step>> finalSteps;  // each with the name of its phase in the event log
    Step process;                                     // ends the process; returns in tests only
  };
  struct Limits {
    std::chrono::milliseconds prepare = std::chrono::seconds(30);
    std::chrono::milliseconds finalSteps = std::chrono::seconds(3);
    std::chrono::milliseconds warning = std::chrono::minutes(10);
  };

  explicit ExitSequence(Steps steps) : ExitSequence(std::move(steps), Limits()) {}
  ExitSequence(Steps steps, Limits limits) : m_steps(std::move(steps)), m_limits(limits) {}

  // A call while it runs joins it. Throws what cancelled the exit.
  QCoro::Task<> run();

  // What cancelled the last one is settled: the next one may be cancelled, too.
  void forgetWarning() { m_warning = {}; }

  // From here on nothing can stop it.
  bool isProcessEnding() const { return m_processEnding; }

 private:
  QCoro::Task<> execute();
  QCoro::Task<> finalSteps();

  Steps m_steps;
  Limits m_limits;
  SharedTask<> m_run;
  StillWanted m_preparing;
  QDeadlineTimer m_warning;  // what the user has read is fresh until then
  bool m_processEnding = false;
};
