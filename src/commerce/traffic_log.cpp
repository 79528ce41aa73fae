#include "traffic_log.h"

#include <cmath>

#include "account_api.h"
#include "api_replies.h"
#include "failures.h"
#include "traffic_value.h"

PlainFields TrafficUsageRecord::fields() {
  static const auto list =
      plainFields(Field{"download", &TrafficUsageRecord::download}, Field{"upload", &TrafficUsageRecord::upload},
                  Field{"recordAt", &TrafficUsageRecord::recordAt}, Field{"rate", &TrafficUsageRecord::rate});
  return list;
}

bool TrafficUsageRecord::operator==(const TrafficUsageRecord &) const = default;

static double readRate(const Json &value) {
  bool isNumber = value.is_number();
  const double rate = isNumber ? value.get<double>() : readLooseText(value).toDouble(&isNumber);
  if (!isNumber) return 1;
  return std::isfinite(rate) ? std::clamp(rate, 0., 100'000.) : 0;
}

QList<TrafficUsageRecord> parseTrafficLog(const Json &reply) {
  const Json data = reply.value("data", Json());
  if (!data.is_array())
    throw XboardAuthException(XboardAuthFailure::invalidResponse, qtTrId("流量明细响应缺少 data 数组"));
  QList<TrafficUsageRecord> records;
  for (const Json &entry : data) {
    if (!entry.is_object()) continue;
    const auto number = [&](const char *key) { return readJsonIntLenient(entry.value(key, Json())).value_or(0); };
    if (number("record_at") < 1) continue;
    records.append({.download = std::max(0LL, number("d")),
                    .upload = std::max(0LL, number("u")),
                    .recordAt = number("record_at"),
                    .rate = readRate(entry.value("server_rate", Json()))});
  }
  std::ranges::sort(records, std::greater(), &TrafficUsageRecord::recordAt);
  return records;
}

QCoro::Task<QList<TrafficUsageRecord>> fetchTrafficLog(XboardApiClient &api,
                                                       std::shared_ptr<const SignedInSession> session,
                                                       Wanted stillWanted) {
  const HttpRequest request = authorizedRequest(*session, "/api/v1/user/stat/getTrafficLog");
  const HttpResponse answer = co_await api.send(request, {.retry = readOnly, .stillWanted = stillWanted});
  co_return parseTrafficLog(co_await readApiObject(answer, qtTrId("流量明细接口"), qtTrId("流量明细暂时不可用")));
}

static QString inUnit(double value, const char *unit) {
  return formatDecimalTrimmed(value, value >= 100 ? 0 : 2) + ' ' + unit;
}

QString formatByteSize(double bytes) {
  static constexpr const char *units[] = {"B", "KB", "MB", "GB", "TB"};
  double value = std::max(0., bytes);
  size_t unit = 0;
  for (; value >= 1024 && unit + 1 < std::size(units); ++unit) value /= 1024;
  return inUnit(value, units[unit]);
}

QString formatGigabytes(qint64 bytes) {
  constexpr qint64 gigabyte = 1 << 30;
  return bytes < gigabyte ? formatByteSize(bytes) : inUnit(double(bytes) / gigabyte, "GB");
}
