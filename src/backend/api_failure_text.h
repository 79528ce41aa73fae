#pragma once

#include <QString>
#include <exception>

#include "records/network_failure.h"

// What the user is told of a request that failed, in his language.
QString describeApiFailure(const NetworkFailure &failure);

// What the account API or the way to it has to say about a failure, else the given words.
QString userMessageOf(const std::exception_ptr &failure, const QString &otherwise);
