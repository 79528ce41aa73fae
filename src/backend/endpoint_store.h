#pragma once

#include <QUrl>

#include "preferences.h"

// Remembers over the end of the program which host answered last.
class ApiEndpointStore {
 public:
  explicit ApiEndpointStore(Preferences &preferences) : m_preferences(preferences) {}

  std::optional<QUrl> readLastSuccessfulEndpoint() const;
  // Never fails: a host that can't be remembered does no harm.
  QCoro::Task<> recordSuccess(QUrl endpoint);

 private:
  Preferences &m_preferences;
};
