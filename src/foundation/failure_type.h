#pragma once

#include "json.h"

// The name of a failure's class without its namespace, as events tell it: "TimedOut".
QString failureType(const std::exception &failure);
QString failureType(const std::exception_ptr &failure);

// What the failure says.
QString failureText(const std::exception_ptr &failure);

// Both, for an event.
Json failureFields(const std::exception_ptr &failure);
