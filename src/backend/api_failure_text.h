#pragma once

#include <QString>

#include "records/network_failure.h"

// What the user is told of a request that failed, in his language.
QString describeApiFailure(const NetworkFailure &failure);
