#pragma once

#include "record.h"

// A service whose verification codes the partner's numbers receive.
struct SolvaSmsApplication {
  QString applicationId;
  QString name;

  bool operator==(const SolvaSmsApplication &) const = default;
};

// What a number of a country costs for one service.
struct SolvaSmsCountryPrice {
  QString countryId;
  QString name;
  qint64 cents = 0;             // 0 if the store doesn't tell it
  std::optional<qint64> stock;  // none if it turns out when the number is reserved
  bool available = false;

  bool operator==(const SolvaSmsCountryPrice &) const = default;
};

// Throw FormatError.
SolvaSmsApplication readSolvaSmsApplication(const Json &json);
SolvaSmsCountryPrice readSolvaSmsCountryPrice(const Json &json);
