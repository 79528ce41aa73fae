#include "rejection.h"

#include "failure_as.h"
#include "failures.h"

bool isRejection(const std::exception_ptr &failure) {
  const auto *refusal = failureAs<XboardAuthException>(failure);
  return refusal && refusal->kind == XboardAuthFailure::authenticationRejected;
}

bool isRejection(int httpStatus) { return httpStatus == 401 || httpStatus == 403; }
