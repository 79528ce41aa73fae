#pragma once

#include <QObject>
#include <exception>

#include "json.h"

// Why the program didn't start, as the failure page tells it and the user copies it for support.
class StartupFailure {
  Q_GADGET
  Q_PROPERTY(bool isStorageFailure MEMBER isStorageFailure)
  Q_PROPERTY(QString details MEMBER details)
  Q_PROPERTY(QStringList causes MEMBER causes)

 public:
  StartupFailure() = default;
  explicit StartupFailure(const std::exception_ptr &failure);

  // Tells whether the system's clipboard has taken the report.
  Q_INVOKABLE bool copyReport() const;

  bool isStorageFailure = false;  // what the program keeps can't be read or saved
  QString details;
  QStringList causes;  // from the failure down to its root
  Json eventFields;
};
