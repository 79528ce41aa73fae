#include "storage_steps.h"

#include "app_log.h"
#include "failure_type.h"

static QString codeOf(const std::exception_ptr &failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const XboardStorageException &storage) {
    return storage.code();
  } catch (...) {
    return "storage_unavailable";
  }
}

void StorageSteps::note(const QString &stage, const std::exception_ptr &failure) {
  const XboardStorageException noted(stage, codeOf(failure));
  diagEvent("credentials_storage_error",
            {{"stage", stage}, {"error_code", noted.code()}, {"error_type", failureType(failure)}});
  if (!m_first) m_first = noted;
}
