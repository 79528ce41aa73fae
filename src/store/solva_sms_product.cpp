#include "solva_sms_product.h"

#include "solva_fields.h"

static std::optional<qint64> readStock(const Json &json) {
  bool isNumber = false;
  const qint64 stock = trimmedTextIn(json, {"stock", "count"}).toLongLong(&isNumber);
  return isNumber ? std::optional(stock) : std::nullopt;
}

static qint64 readCost(const Json &json) {
  try {
    return parseMerchantAmountCents(json.value("cost", Json()));
  } catch (const FormatError &) {
    return 0;
  }
}

SolvaSmsApplication readSolvaSmsApplication(const Json &json) {
  requireSolva(json.is_object(), "Invalid service");
  const QString id = trimmedTextIn(json, {"applicationId"});
  requireSolva(!id.isEmpty(), "Invalid service");
  return {.applicationId = id, .name = trimmedTextIn(json, {"title", "name"})};
}

SolvaSmsCountryPrice readSolvaSmsCountryPrice(const Json &json) {
  requireSolva(json.is_object(), "Invalid country");
  const QString id = trimmedTextIn(json, {"countryId"});
  requireSolva(!id.isEmpty(), "Invalid country");
  const QString name = trimmedTextIn(json, {"countryName", "name", "country", "countryCode"});
  SolvaSmsCountryPrice price{
      .countryId = id, .name = name.isEmpty() ? id : name, .cents = readCost(json), .stock = readStock(json)};
  const Json offered = json.value("available", Json());
  price.available =
      !name.isEmpty() && price.cents > 0 && price.stock.value_or(1) > 0 && offered != false && offered != "false";
  return price;
}
