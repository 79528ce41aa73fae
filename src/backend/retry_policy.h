#pragma once

#include "request_failure.h"

// Which failures let an operation go on to the next host. That depends on what it does, not on GET or POST: what may
// have taken effect is never repeated.
struct RetryPolicy {
  const char *name;  // in events
  int hosts;         // that are asked at most
  // An answer that is no success counts as a failure with its status.
  bool (*goesOnAfter)(const NetworkFailure &failure);
  // After any failure it goes on, so it may also find out whether a host has recovered.
  bool probes = false;
};

// Only reads.
inline constexpr RetryPolicy readOnly{"read_only", 4, &isRetryableAtNextEndpoint, true};
// The same for somebody who waits to get in: hosts that failed before come last.
inline constexpr RetryPolicy signInRead{"read_only", 4, &isRetryableAtNextEndpoint};
// Goes on while the server can't have got the request: for a sign-in.
inline constexpr RetryPolicy preSendOnly{"pre_send_only", 4, &isPreSendFailure};
// Goes on also if the host doesn't serve the request: for somebody who makes an account or asks for a code.
inline constexpr RetryPolicy unservedOnly{"unserved_only", 4, &isUnserved};
// Orders, pays or changes something.
inline constexpr RetryPolicy singleAttempt{"none", 1, [](const NetworkFailure &) { return false; }};
