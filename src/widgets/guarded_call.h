#pragma once

#include "failure_as.h"
#include "outcome.h"

class Dialogs;
class ToastHost;

// Logs a failure and tells the user of it, in its own words or in others: shortly, or in a dialog that must be closed.
// The label is what was tried, in his language.
void reportFailure(ToastHost &toasts, const QString &label, const std::exception_ptr &failure, QString words = {});
void reportFailure(Dialogs &dialogs, const QString &label, const std::exception_ptr &failure, QString words = {});

// Gives what the user asked for on a page. A failure is reported, and gives nothing.
//
//   const auto saved = co_await runGuarded(m_toasts, qtTrId("exportLogs"), m_exporting.during(m_exists,
//   m_exportLogs())); if (saved == true) …
//
// The task ends by itself if the page is gone: it comes from `during` or `whileWanted`.
template <class Presenter, class T>
QCoro::Task<std::optional<typename Outcome<T>::Value>> runGuarded(Presenter &presenter, QString label,
                                                                  QCoro::Task<Outcome<T>> task, QString words = {}) {
  Outcome<T> outcome = co_await task;
  if (!outcome.failure) co_return std::move(outcome.value);
  if (!failureAs<std::exception>(outcome.failure)) std::rethrow_exception(outcome.failure);  // nobody waits any more
  reportFailure(presenter, label, outcome.failure, words);
  co_return std::nullopt;
}
template <class Presenter, class T>
QCoro::Task<std::optional<typename Outcome<T>::Value>> runGuarded(Presenter &presenter, QString label,
                                                                  QCoro::Task<T> task, QString words = {}) {
  return runGuarded(presenter, std::move(label), outcomeOf(std::move(task)), std::move(words));
}
