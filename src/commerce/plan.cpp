#include "plan.h"

#include <QLocale>
#include <cmath>

#include "api_replies.h"
#include "failures.h"

PlainFields Plan::fields() {
  static const auto list =
      plainFields(Field{"id", &Plan::id}.id(), Field{"name", &Plan::name}, Field{"description", &Plan::description},
                  Field{"transferEnable", &Plan::transferEnable}, Field{"speedLimit", &Plan::speedLimit},
                  Field{"deviceLimit", &Plan::deviceLimit}, Field{"prices", &Plan::prices}, Field{"sell", &Plan::sell},
                  Field{"renew", &Plan::renew}, Field{"soldOut", &Plan::soldOut});
  return list;
}

bool Plan::operator==(const Plan &) const = default;

const QStringList &planPeriodKeys() {
  static const QStringList keys = recurringPeriodKeys() + QStringList{"onetime_price", "reset_price"};
  return keys;
}

const QStringList &recurringPeriodKeys() {
  static const QStringList keys{"month_price", "quarter_price",  "half_year_price",
                                "year_price",  "two_year_price", "three_year_price"};
  return keys;
}

QString planPeriodLabel(const QString &period) {
  if (period == "month_price") return qtTrId("monthlyBilling");
  if (period == "quarter_price") return qtTrId("quarterlyBilling");
  if (period == "half_year_price") return qtTrId("halfYearBilling");
  if (period == "year_price") return qtTrId("yearlyBilling");
  if (period == "two_year_price") return qtTrId("twoYearBilling");
  if (period == "three_year_price") return qtTrId("threeYearBilling");
  if (period == "onetime_price") return qtTrId("oneTimeBilling");
  if (period == "reset_price") return qtTrId("trafficResetBilling");
  return period;
}

QString formatYuanAmount(qint64 cents) {
  const QString yuan = QString::number(cents / 100);
  return cents % 100 == 0 ? yuan : QString("%1.%2").arg(yuan).arg(cents % 100, 2, 10, QChar(u'0'));
}

QString formatYuan(qint64 cents) { return qtTrId("¥") + formatYuanAmount(cents); }

QString formatSum(qint64 cents) {
  return QString("%1.%2").arg(QLocale(QLocale::English).toString(cents / 100)).arg(cents % 100, 2, 10, QChar(u'0'));
}

QString formatPlanTraffic(double gigabytes) {
  return QString::number(gigabytes, 'f', gigabytes == std::floor(gigabytes) ? 0 : 1) + " GB";
}

static double readGigabytes(const Json &value) {
  return value.is_number() ? value.get<double>() : readLooseText(value).toDouble();
}

static bool isSoldOut(const Json &capacity) {
  if (capacity.is_number()) return capacity.get<double>() <= 0;
  return readLooseText(capacity).contains("sold out", Qt::CaseInsensitive);
}

static std::optional<Plan> readPlan(const Json &entry) {
  if (!entry.is_object()) return {};
  const auto member = [&](const char *key) { return entry.value(key, Json()); };
  const auto isAllowed = [&](const char *key) { return member(key).is_null() || readLooseBool(member(key)); };
  const auto id = parseLooseIntOrText(member("id"));
  const QString name = readLooseText(member("name"));
  if (!id || name.isEmpty()) return {};

  Plan plan{.id = *id,
            .name = name,
            .description = readLooseText(member("content")),
            .transferEnable = readGigabytes(member("transfer_enable")),
            .speedLimit = parseLooseIntOrText(member("speed_limit")),
            .deviceLimit = parseLooseIntOrText(member("device_limit")),
            .prices = {},
            .sell = isAllowed("sell"),
            .renew = isAllowed("renew"),
            .soldOut = isSoldOut(member("capacity_limit"))};
  for (const QString &period : planPeriodKeys())
    if (const auto price = parseLooseIntOrText(entry.value(period.toStdString(), Json())); price >= 0)
      plan.prices.insert(period, *price);
  return plan;
}

QList<Plan> parsePlanList(const QUrl &endpoint, const Json &reply) {
  const Json data = reply.value("data", Json());
  if (!data.is_structured())
    throw XboardAuthException(XboardAuthFailure::invalidResponse, qtTrId("套餐接口响应缺少套餐数据"),
                              {.endpoint = endpoint});
  QList<Plan> plans;
  for (const Json &entry : data.is_object() ? Json::array({data}) : data)
    if (auto plan = readPlan(entry)) plans << *plan;
  return plans;
}
