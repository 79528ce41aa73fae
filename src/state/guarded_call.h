#pragma once

#include <QCoroTask>
#include <QScopeGuard>
#include <functional>

#include "outcome.h"

// How the user learns of a failure.
struct FailurePresenter {
  std::function<void(const QString &text)> showToast;
  std::function<void(const QString &title, const QString &text)> showDialog;  // isn't waited for
};

struct GuardedCall {
  QString label = {};  // what was tried, in the user's language
  bool silent = true;  // a toast tells of a failure, otherwise a dialog
  std::function<void()> before = {};
  std::function<void()> after = {};  // in every case
};

void reportFailure(const std::exception &failure, const GuardedCall &call, const FailurePresenter &presenter);

// Runs what the user asked for on a page, and gives its value. A failure is logged and shown, and gives none.
//
//   const GuardedCall call{.label = qtTrId("exportLogs")};
//   const auto saved = co_await runGuarded([this] { return m_export.exportDiagnostics(); }, call, m_presenter);
template <class Function, class T = typename std::invoke_result_t<Function>::value_type>
QCoro::Task<std::optional<typename Outcome<T>::Value>> runGuarded(Function action, GuardedCall call,
                                                                  FailurePresenter presenter) {
  const auto after = qScopeGuard([&] {
    if (call.after) call.after();
  });
  try {
    if (call.before) call.before();
    if constexpr (std::is_void_v<T>) {
      co_await action();
      co_return std::monostate();
    } else {
      co_return co_await action();
    }
  } catch (const std::exception &failure) {
    reportFailure(failure, call, presenter);
  }
  co_return std::nullopt;
}
