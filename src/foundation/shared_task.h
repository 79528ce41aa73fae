#pragma once

#include <QList>
#include <algorithm>

#include "clock.h"
#include "failure_as.h"
#include "shared_result.h"
#include "waiting.h"

// How long a value serves later callers: a fixed time, or one that depends on the value.
template <class Value>
class Lifetime {
 public:
  template <class Rep, class Period>
  Lifetime(std::chrono::duration<Rep, Period> fixed) : m_of([fixed](const Value &) { return fixed; }) {}
  template <std::invocable<const Value &> Function>
  Lifetime(Function function) : m_of(std::move(function)) {}

  std::chrono::milliseconds of(const Value &value) const { return m_of(value); }

 private:
  std::function<std::chrono::milliseconds(const Value &)> m_of;
};

template <class Value>
struct SharedTaskRules {
  Lifetime<Value> freshFor = std::chrono::seconds(0);
  // How long a failure is repeated to later callers instead of trying again: the first in a row, the second, …
  QList<std::chrono::seconds> backOff;
  Clock now = &std::chrono::system_clock::now;
};

// One task that several callers share, such as the load of a list. Who asks while it runs joins it, and its result may
// serve later callers too. A forced call starts it anew; those who waited for the former run get the new one's outcome.
//
//   SharedTask<QList<Plan>> m_plans{{.freshFor = 60s}};
//   const auto load = [=](Wanted wanted) { return requestPlans(session, wanted); };
//   const QList<Plan> plans = co_await m_plans.run(load, stillOnPage);
template <class T = void>
class SharedTask {
 public:
  using Value = typename Outcome<T>::Value;
  using Rules = SharedTaskRules<Value>;

  SharedTask() : SharedTask(Rules()) {}
  explicit SharedTask(Rules rules) : m_state(std::make_shared<State>(std::move(rules))) {}
  ~SharedTask() { reset(); }
  Q_DISABLE_COPY_MOVE(SharedTask)

  // The function gives the task; if it takes a Wanted, it learns by that when the task runs in vain. A caller who no
  // longer wants the result gets a SupersededRequest. With force neither a fresh value will do nor a repeated failure.
  template <class Function>
  QCoro::Task<T> run(Function function, Wanted stillWanted = {}, bool force = false) {
    const Wanted wanted = untilFirstNo(std::move(stillWanted));
    if (!wanted()) return answer({}, wanted);
    const bool running = isRunning();
    const Kept *kept = m_state->kept();
    if (kept && !running && !force) return answer(kept->result, wanted);

    if (!running) m_state->run = std::make_shared<Run>();
    const std::shared_ptr<Run> run = m_state->run;
    const bool joins = running && (run->forced || !force);
    run->callers.push_back(wanted);
    if (!joins) {
      run->forced = force;
      detach(start(m_state, run, std::move(function)));
    }
    return answer(run->result, wanted);
  }

  // A task whose callers have all lost interest doesn't count.
  bool isRunning() const { return m_state->run && m_state->run->isWanted(); }
  // A call now would get a kept value, or a failure that is repeated.
  bool isFresh() const { return m_state->kept(); }

  // Serves a value that was learned elsewhere, also to those who wait for a task that began before.
  void keep(Value value) {
    const auto running = std::exchange(m_state->run, nullptr);
    const SharedResult<T> result = running ? running->result : SharedResult<T>();
    result.succeed(value);
    m_state->keepValue(result, value);
  }
  // Forgets what was kept, as when the account changes. Who waits for the running task gets a SupersededRequest.
  void reset() { *m_state = State(m_state->rules); }

 private:
  struct Run {
    SharedResult<T> result;
    std::vector<Wanted> callers;
    int attempts = 0;
    bool forced = false;

    bool isWanted() const {
      return std::any_of(callers.begin(), callers.end(), [](const Wanted &wanted) { return wanted(); });
    }
  };

  struct Kept {
    SharedResult<T> result;
    std::chrono::system_clock::time_point from;
    std::chrono::system_clock::time_point until;
  };

  struct State {
    explicit State(Rules rules) : rules(std::move(rules)) {}

    Rules rules;
    std::shared_ptr<Run> run;
    std::optional<Kept> value;
    std::optional<Kept> failure;
    qsizetype failures = 0;

    const Kept *kept() const {
      const auto now = rules.now();
      for (const std::optional<Kept> *kept : {&value, &failure})
        if (*kept && (*kept)->from <= now && now < (*kept)->until) return &**kept;
      return nullptr;
    }
    void keepValue(SharedResult<T> result, const Value &loaded) {
      const auto now = rules.now();
      value = Kept{result, now, now + rules.freshFor.of(loaded)};
      failure.reset();
      failures = 0;
    }
    void keepFailure(SharedResult<T> result) {
      if (rules.backOff.isEmpty()) return;
      const auto now = rules.now();
      const std::chrono::seconds pause = rules.backOff[std::min(failures++, rules.backOff.size() - 1)];
      failure = Kept{result, now, now + pause};
    }
  };

  // Who lost interest once doesn't get it back: the task may have given up because of that.
  static Wanted untilFirstNo(Wanted wanted) {
    return [wanted = std::move(wanted), still = std::make_shared<bool>(true)] {
      return *still = *still && (!wanted || wanted());
    };
  }

  template <class Function>
  static QCoro::Task<> start(std::shared_ptr<State> state, std::shared_ptr<Run> run, Function function) {
    const int attempt = ++run->attempts;
    const Wanted wanted = [=] { return state->run == run && run->attempts == attempt && run->isWanted(); };
    const Outcome<T> outcome = co_await outcomeOf(call(function, wanted));
    if (run->attempts != attempt) co_return;  // the newer attempt answers

    if (!wanted()) {
      run->result.fail(SupersededRequest());
    } else {
      run->result.settle(outcome);
      if (outcome.value) state->keepValue(run->result, *outcome.value);
      if (outcome.failure && !failureAs<SupersededRequest>(outcome.failure)) state->keepFailure(run->result);
    }
    if (state->run == run) state->run.reset();
  }

  template <class Function>
  static QCoro::Task<T> call(Function &function, Wanted wanted) {
    if constexpr (std::invocable<Function, Wanted>) {
      co_return co_await function(wanted);
    } else {
      co_return co_await function();
    }
  }

  static QCoro::Task<T> answer(SharedResult<T> result, Wanted wanted) {
    throwIfUnwanted(wanted);
    const Outcome<T> outcome = co_await outcomeOf(result.join());
    throwIfUnwanted(wanted);
    co_return outcome.get();
  }

  std::shared_ptr<State> m_state;
};
