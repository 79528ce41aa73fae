#pragma once

#include "failures.h"
#include "waiting.h"

// The steps of one change to what is stored. A step that fails is told to the event log, and the next ones still run;
// the first failure is for the end.
//
//   StorageSteps steps(m_exists);
//   co_await steps.run("write_token", writeSecret(tokenKey, token));
//   steps.throwFirstFailure();
class StorageSteps {
 public:
  // Who has ended meanwhile isn't asked for the next step.
  explicit StorageSteps(Wanted stillWanted) : m_stillWanted(std::move(stillWanted)) {}

  // None after a failure.
  template <class T>
  QCoro::Task<std::optional<typename Outcome<T>::Value>> run(QString stage, QCoro::Task<T> step) {
    Outcome<T> outcome = co_await whileWanted(m_stillWanted, outcomeOf(std::move(step)));
    if (outcome.failure) note(stage, outcome.failure);
    co_return std::move(outcome.value);
  }

  bool haveFailed() const { return m_first.has_value(); }
  void throwFirstFailure() const {
    if (m_first) throw *m_first;
  }

 private:
  void note(const QString &stage, const std::exception_ptr &failure);

  Wanted m_stillWanted;
  std::optional<XboardStorageException> m_first;
};
