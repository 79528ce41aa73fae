#pragma once

#include "records/rules.h"

// Reads a rule that older versions kept as one line, as "DOMAIN-SUFFIX,example.com,DIRECT,no-resolve".
Rule parseLegacyRuleLine(const QString &line, qint64 id);
