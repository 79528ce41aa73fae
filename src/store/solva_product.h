#pragma once

#include "record.h"

// What the partner sells is parted into types, which his store knows by number.
inline constexpr int solvaMembership = 11;  // for films and series, one to an order
inline constexpr int solvaSimCard = 113;    // sent by post
inline constexpr int solvaSms = 111;
inline constexpr int solvaProxyIp = 112;

struct SolvaProductType {
  int number = 0;
  const char *label;  // the text's id
  const char *icon;
  const char *page = "";  // of a service that has one of its own
};
// In the page's order.
const QList<SolvaProductType> &solvaProductTypes();
bool isSolvaProductType(int type);  // sold from a list of products
QString solvaProductTypeLabel(int type);
QString solvaProductTypeIcon(int type);

// Something that can be bought.
struct SolvaProduct {
  QString id;
  int productType = 0;
  QString name;
  qint64 priceCents = 0;
  int stock = 0;
  bool stockKnown = true;
  QString notice;
  QString description;  // perhaps with simple HTML
  bool manualDelivery = false;
  QString deliveryNotice;

  static PlainFields fields();
  bool operator==(const SolvaProduct &) const;
};

// Throws FormatError.
SolvaProduct readSolvaProduct(const Json &json, int productType);

// A description without its tags.
QString solvaPlainText(QString text);

// "¥12.50"; in Japanese, where that sign is the yen's, "CN¥12.50"
QString formatSolvaYuan(qint64 cents);
// The same without the sign, as orders keep it.
QString formatSolvaAmount(qint64 cents);
