#pragma once

#include <QString>

// The core's document, and what the program remembers of it.
struct GeneratedCoreConfig {
  QByteArray documentText;
  QString digest;
  QString matchRuleExit;  // the node or group for all that fits no rule; may be empty
  QString globalExit;     // the same for global mode
};
