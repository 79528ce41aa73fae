#pragma once

#include "json.h"

// Takes secrets and personal data out of what is logged.

// For the event log: also addresses, hosts and the user's home go, and a long text is cut.
QString scrubLogText(const QString &text);
Json redactLogValue(const Json &value);
Json redactLogFields(const Json &fields);  // the value of a key such as "password" goes whole
QString normalizeEventName(const QString &name);

// For lines that people read as they are written: only credentials go. A URL keeps its host and port.
QString hideCredentials(const QString &line);
