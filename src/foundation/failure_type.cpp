#include "failure_type.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <typeinfo>

QString failureType(const std::exception &failure) {
  const char *symbol = typeid(failure).name();
  const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr),
                                                         &std::free);
  return QString::fromLatin1(name ? name.get() : symbol).section("::", -1);
}

QString failureType(const std::exception_ptr &failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const std::exception &exception) {
    return failureType(exception);
  } catch (...) {
    return "unknown";
  }
}

QString failureText(const std::exception_ptr &failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const std::exception &exception) {
    return QString::fromUtf8(exception.what());
  } catch (...) {
    return "unknown";
  }
}

Json failureFields(const std::exception_ptr &failure) {
  return {{"error_type", failureType(failure)}, {"error", failureText(failure)}};
}
