#pragma once

#include <exception>

// The failure if there is one of this type, else null. It lasts as long as the pointer that holds it.
template <class Type>
const Type *failureAs(const std::exception_ptr &failure) {
  if (!failure) return nullptr;
  try {
    std::rethrow_exception(failure);
  } catch (const Type &found) {
    return &found;
  } catch (...) {
    return nullptr;
  }
}
