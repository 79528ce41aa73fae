#pragma once

#include <QString>
#include <exception>
#include <stdexcept>

// The program's settings can't be read or written. Its text is for the user, who sees it when the program can't start.
class PreferenceStorageException : public std::runtime_error {
 public:
  PreferenceStorageException(const QString &operation, std::exception_ptr cause);

  QString operation;  // "initialize", "read", "decode" or "write"
  std::exception_ptr cause;
  QString diagnosticCode;  // "PREF-DISK" and the like, by the cause
};

// Also if that was only the cause of another failure.
bool isDiskFull(const std::exception_ptr &failure);

// The failure as such an exception, recorded in the event log. One that is such an exception already stays as it is.
PreferenceStorageException preferenceFailure(const QString &operation, std::exception_ptr cause);
