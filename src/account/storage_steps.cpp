#include "storage_steps.h"

#include "app_log.h"
#include "failure_as.h"
#include "failure_type.h"

void StorageSteps::note(const QString &stage, const std::exception_ptr &failure) {
  const auto *storage = failureAs<XboardStorageException>(failure);
  const XboardStorageException noted(stage, storage ? storage->code() : "storage_unavailable");
  diagEvent("credentials_storage_error",
            {{"stage", stage}, {"error_code", noted.code()}, {"error_type", failureType(failure)}});
  if (!m_first) m_first = noted;
}
