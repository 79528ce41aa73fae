#include "core_lifecycle.h"

#include "enum_text.h"
#include "failure_as.h"
#include "failure_type.h"

static QString textForm(const QString &code, DesktopCorePhase phase, int revision,
                        const std::optional<CoreSession> &session, const std::exception_ptr &cause) {
  const QString process = session ? QStringLiteral("%1, owner: direct, pid: %2, generation: %3")
                                        .arg(session->token)
                                        .arg(session->processId)
                                        .arg(session->connection ? QString::number(*session->connection) : "null")
                                  : "null, owner: null, pid: null, generation: null";
  return QStringLiteral("DesktopCoreFailure(%1, DesktopCorePhase.%2, revision: %3, session: %4, cause: %5)")
      .arg(code, nameOf(phase), QString::number(revision), process, cause ? failureText(cause) : "null");
}

DesktopCoreFailure::DesktopCoreFailure(const QString &code, DesktopCorePhase phase, int revision,
                                       const std::optional<CoreSession> &session, std::exception_ptr cause)
    : Failure(code, textForm(code, phase, revision, session, cause)),
      phase(phase),
      revision(revision),
      cause(std::move(cause)) {}

Json lifecycleResultFields(const char *operation, qint64 elapsed, const CoreLifecycleResult &result) {
  Json fields = {
      {"operation", operation}, {"revision", result.revision}, {"outcome", result.outcome}, {"elapsed_ms", elapsed}};
  if (result.session) fields.update({{"owner", "direct"}, {"generation", result.session->connection.value_or(0)}});
  return fields;
}

Json lifecycleFailureFields(const char *operation, qint64 elapsed, const std::exception_ptr &failure) {
  Json fields = {{"operation", operation}, {"error_type", failureType(failure)}, {"elapsed_ms", elapsed}};
  const auto *core = failureAs<DesktopCoreFailure>(failure);
  if (!core) return fields;
  fields.update({{"code", core->code()}, {"phase", core->phase}, {"revision", core->revision}});
  if (core->cause) fields.update({{"cause_type", failureType(core->cause)}, {"cause", failureText(core->cause)}});
  return fields;
}
