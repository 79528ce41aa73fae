#include "startup_failure.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QSysInfo>
#include <system_error>

#include "database_error.h"
#include "failure_as.h"
#include "failure_type.h"
#include "failures.h"
#include "preference_failure.h"

namespace {
// The failure behind this one, if it names one.
std::exception_ptr causeOf(const std::exception_ptr &failure) {
  if (const auto *stage = failureAs<StartupStageError>(failure)) return stage->cause;
  if (const auto *storage = failureAs<PreferenceStorageException>(failure)) return storage->cause;
  return {};
}

// Settings, database or their folder can't be read or written: the user can do something about it.
bool isStorage(const std::exception_ptr &failure) {
  return failureAs<PreferenceStorageException>(failure) || failureAs<DatabaseError>(failure) ||
         failureAs<std::system_error>(failure);
}
}  // namespace

StartupFailure::StartupFailure(const std::exception_ptr &failure)
    : details(failureText(failure)), eventFields{{"error_type", failureType(failure)}} {
  if (const auto *error = failureAs<StartupStageError>(failure)) {
    eventFields["stage"] = error->stage;
    eventFields["cause_type"] = error->cause ? Json(failureType(error->cause)) : Json();
  }
  for (std::exception_ptr cause = failure; cause; cause = causeOf(cause)) {
    isStorageFailure |= isStorage(cause);
    causes.append(failureType(cause) + ": " + failureText(cause));
  }
}

bool StartupFailure::copyReport() const {
  const auto section = [](const QString &title, const QString &text) { return "=== " + title + " ===\n" + text; };
  const QString report =
      QStringList{section(qtTrId("系统信息"), "macos " + QSysInfo::productVersion()),
                  section(qtTrId("错误详情"), details), section(qtTrId("调用信息"), causes.join('\n'))}
          .join("\n\n");
  QClipboard *clipboard = QGuiApplication::clipboard();
  clipboard->setText(report);
  return clipboard->text() == report;
}
