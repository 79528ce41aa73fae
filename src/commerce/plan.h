#pragma once

#include "ordered.h"
#include "record.h"

// A plan that can be bought, for one or several periods. Money is in cents of the yuan everywhere.
struct Plan {
  qint64 id = 0;
  QString name;
  QString description;               // HTML from the operator
  double transferEnable = 0;         // gigabytes
  std::optional<qint64> speedLimit;  // Mbps
  std::optional<qint64> deviceLimit;
  OrderedMap<QString, qint64> prices;  // by period, in the order of planPeriodKeys()
  bool sell = true;
  bool renew = true;
  bool soldOut = false;
  static PlainFields fields();
  bool operator==(const Plan &) const;
};

// "month_price" … "onetime_price", "reset_price": the order of periods everywhere.
const QStringList &planPeriodKeys();
// Those that can be renewed.
const QStringList &recurringPeriodKeys();

// "Monthly"; a text that is no period stays as it is.
QString planPeriodLabel(const QString &period);

// "¥30" or "¥12.50"; in Japanese, where that sign is the yen's, "CN¥30"
QString formatYuan(qint64 cents);
// The same without the sign.
QString formatYuanAmount(qint64 cents);
// "1,234.50", in every language.
QString formatSum(qint64 cents);

// "100 GB" or "0.5 GB"
QString formatPlanTraffic(double gigabytes);

// The plans in the answer to a list of them. Throws XboardAuthException if it has none.
QList<Plan> parsePlanList(const QUrl &endpoint, const Json &reply);
