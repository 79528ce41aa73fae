#include "guarded_call.h"

#include "app_log.h"
#include "failure_type.h"

void reportFailure(const std::exception &failure, const GuardedCall &call, const FailurePresenter &presenter) {
  const QString text = QString::fromUtf8(failure.what());
  appLog((call.label.isEmpty() ? "null" : call.label) + " ===> " + text + ", " + failureType(failure),
         LogLevel::warning);
  if (call.silent)
    presenter.showToast(text);
  else
    presenter.showDialog(call.label.isEmpty() ? qtTrId("tip") : call.label, text);
}
