#include "network_failure.h"

PlainFields NetworkFailure::fields() {
  static const auto list = plainFields(
      Field{"kind", &NetworkFailure::kind}, Field{"stage", &NetworkFailure::stage},
      Field{"osErrorCode", &NetworkFailure::osErrorCode}, Field{"httpStatus", &NetworkFailure::httpStatus},
      Field{"elapsedMs", &NetworkFailure::elapsedMs}, Field{"endpointRef", &NetworkFailure::endpointRef},
      Field{"attemptId", &NetworkFailure::attemptId}, Field{"tlsReason", &NetworkFailure::tlsReason},
      Field{"timeoutPhase", &NetworkFailure::timeoutPhase}, Field{"clientErrorType", &NetworkFailure::clientErrorType},
      Field{"timeoutMs", &NetworkFailure::timeoutMs}, Field{"connectTimeoutMs", &NetworkFailure::connectTimeoutMs},
      Field{"sendTimeoutMs", &NetworkFailure::sendTimeoutMs},
      Field{"receiveTimeoutMs", &NetworkFailure::receiveTimeoutMs},
      Field{"preSendCertificateFailure", &NetworkFailure::preSendCertificateFailure});
  return list;
}

bool NetworkFailure::operator==(const NetworkFailure &) const = default;
