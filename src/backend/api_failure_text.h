#pragma once

#include <QString>
#include <exception>

#include "records/network_failure.h"

class ToastHost;

// What the user is told of a request that failed, in his language.
QString describeApiFailure(const NetworkFailure &failure);

// Whether the user's own network doesn't lead to the backend: there is none, or it wants him to sign in first.
bool isOfOwnNetwork(const NetworkFailure &failure);

// What the account API or the way to it has to say about a failure, else the given words.
QString userMessageOf(const std::exception_ptr &failure, const QString &otherwise);

// Whether the account API refused what the user typed. Not that he tried too often, or that no answer came.
bool isOfTypedText(const std::exception_ptr &failure);

// Logs that failure and tells the user of it. The label is what was tried, in his language.
void reportApiFailure(ToastHost &toasts, const QString &label, const std::exception_ptr &failure);
