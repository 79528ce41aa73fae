/*
 * Puts failures into words for the user and sorts them by where they come from. Network failures
 * get a text by their kind, and those of kind http one by their status. Functions that take an
 * exception look for an XboardAuthException in it, whose message or status they use; other
 * exceptions get the general answer.
 */
#include "api_failure_text.h"

#include <QtGlobal>

#include "failure_as.h"
#include "failures.h"
#include "guarded_call.h"

// No backend speaks so: a hotel or a café answers in its place.
static bool isSignInPage(int status) { return status < 400 || status == 511; }

// The general text comes last, after the special ones: 302 and 511 give the sign-in text, 403 the
// denied one with its number, and 404 or 500 the general one with theirs. Without a status it is
// the same text as for a network failure.
static QString describeStatus(const std::optional<int> &status) {
  if (!status) return qtTrId("apiFailureNetwork");
  if (isSignInPage(*status)) return qtTrId("apiFailureSignIn");
  if (*status == 429) return qtTrId("apiFailureRateLimited");
  if (*status == 403 || *status == 407) return qtTrId("apiFailureHttpDenied").arg(*status);
  return qtTrId("apiFailureHttp").arg(*status);
}

QString describeApiFailure(const NetworkFailure &failure) {
  switch (failure.kind) {
    case ApiNetworkFailure::dns:
      return qtTrId("apiFailureDns");
    case ApiNetworkFailure::timeout:
      return qtTrId("apiFailureTimeout");
    case ApiNetworkFailure::tls:
      return qtTrId("apiFailureTls");
    case ApiNetworkFailure::connectionRefused:
      return qtTrId("apiFailureRefused");
    case ApiNetworkFailure::connectionReset:
      return qtTrId("apiFailureReset");
    case ApiNetworkFailure::permissionDenied:
      return qtTrId("apiFailurePermission");
    case ApiNetworkFailure::network:
      return qtTrId("apiFailureNetwork");
    case ApiNetworkFailure::http:
      return describeStatus(failure.httpStatus);
    case ApiNetworkFailure::cancelled:
      return qtTrId("apiFailureCancelled");
    case ApiNetworkFailure::configDecrypt:
      return qtTrId("apiFailureDecrypt");
    case ApiNetworkFailure::configSignature:
      return qtTrId("apiFailureSignature");
    case ApiNetworkFailure::noEndpoints:
      return qtTrId("apiFailureNoEndpoints");
    case ApiNetworkFailure::configuration:
      return qtTrId("apiFailureConfiguration");
  }
  // A null string, for a value that is none of the listed kinds.
  return {};
}

bool isOfOwnNetwork(const NetworkFailure &failure) {
  // True for a failed name lookup and for a status such as 302 or 511; false for 503, and for an
  // http failure without a status.
  return failure.kind == ApiNetworkFailure::dns ||
         (failure.kind == ApiNetworkFailure::http && failure.httpStatus && isSignInPage(*failure.httpStatus));
}

QString userMessageOf(const std::exception_ptr &failure, const QString &otherwise) {
  const auto *known = failureAs<XboardAuthException>(failure);
  // An empty message counts as none, so the user doesn't get a blank text.
  return known && !known->userMessage.isEmpty() ? known->userMessage : otherwise;
}

bool isOfTypedText(const std::exception_ptr &failure) {
  const auto *refusal = failureAs<XboardAuthException>(failure);
  // Status 400 is also what the account API gives to refusals that arrived with the status of a
  // success.
  return refusal && refusal->request.httpStatus == 400;
}

void reportApiFailure(ToastHost &toasts, const QString &label, const std::exception_ptr &failure) {
  // The failure itself is passed on along with the text, which is the general one unless the
  // failure brings its own.
  reportFailure(toasts, label, failure, userMessageOf(failure, qtTrId("requestFailed")));
}
