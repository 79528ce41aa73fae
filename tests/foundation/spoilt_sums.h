#pragma once

#include "json.h"

// What a faulty backend may send in the place of a sum, as JSON; empty if it leaves it out.
inline const QList<const char *> unreadableSums{
    "", "null", R"("soon")", R"("")", "-12.5", "1e30", "18446744073709551615", "true", R"("NaN")", "[12.5]", "{}"};
// Where a price is written in whole units, and nothing is free.
inline const QList<const char *> wrongPrices = unreadableSums + QList<const char *>{"0", R"("0.00")", "12.345"};

inline Json withSum(Json json, const char *key, const char *sum) {
  json.erase(key);
  if (*sum) json[key] = parseJson(sum);
  return json;
}
