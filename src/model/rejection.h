#pragma once

#include <exception>

// The backend knows the account, and refuses it: to go on, the user has to log in again.
bool isRejection(const std::exception_ptr &failure);
bool isRejection(int httpStatus);
