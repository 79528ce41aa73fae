#include "public_ip_lookup.h"

#include "app_log.h"
#include "shared_result.h"

using namespace std::chrono_literals;

namespace {

// How a service names things.
struct IpReader {
  const char *ip;
  const char *country;
  const char *latitude = nullptr;
  const char *longitude = nullptr;
  const char *place = nullptr;  // both in one text
};

const IpReader &readerOf(const QString &name) {
  static const std::map<QString, IpReader> readers{{"A", {"ip", "country_code", "latitude", "longitude"}},
                                                   {"B", {"query", "countryCode", "lat", "lon"}},
                                                   {"C", {"ip", "cc", "latitude", "longitude"}},
                                                   {"D", {"ip", "cc"}},
                                                   {"E", {"ip", "country", nullptr, nullptr, "loc"}}};
  const auto reader = readers.find(name);
  return reader == readers.end() ? throw FormatError("no reader " + name) : reader->second;
}

QString textAt(const Json &answer, const char *key) {
  const auto value = answer.find(key);
  return value == answer.end() || !value->is_string() ? throw FormatError("invalid json") : jsonToText(*value);
}

std::optional<double> numberIn(const QString &text) {
  bool isNumber = false;
  const double number = text.toDouble(&isNumber);
  return isNumber ? std::optional(number) : std::nullopt;
}

std::optional<double> numberAt(const Json &answer, const char *key) {
  const auto value = key ? answer.find(key) : answer.end();
  if (value == answer.end()) return {};
  if (value->is_number()) return value->get<double>();
  return value->is_string() ? numberIn(jsonToText(*value)) : std::nullopt;
}

struct Race {
  QPointer<QObject> requests;  // owns them: they end with it
  SharedResult<std::optional<IpInfo>> winner;
  std::optional<IpInfo> withoutPlace;
  qsizetype running = 0;
};

QCoro::Task<> ask(HttpRequestService &http, Deployment::IpService service, std::shared_ptr<Race> race) {
  const HttpRequest request{.url = service.address, .limits = {.whole = 10s}, .owner = race->requests};
  const auto answered = co_await outcomeOf(http.sendIpCheck(request));
  if (!race->requests) race->winner.succeed({});  // nobody wants to know any more
  if (race->winner.isReady()) co_return;
  try {
    const HttpResponse answer = answered.get();
    if (answer.status == 200 && !answer.body.isEmpty()) {
      const IpInfo info = readIpInfo(service.reader, parseJson(answer.body));
      if (info.hasValidLocation()) race->winner.succeed(info);
      if (!race->withoutPlace) race->withoutPlace = info;
    } else {
      appLog("checkIp data empty");
    }
  } catch (const std::exception &failure) {
    appLog(QStringLiteral("checkIp error ") + failure.what(), LogLevel::warning);
  }
  if (--race->running == 0) race->winner.succeed(race->withoutPlace);
}

}  // namespace

IpInfo readIpInfo(const QString &reader, const Json &answer) {
  const IpReader &names = readerOf(reader);
  IpInfo info{textAt(answer, names.ip), textAt(answer, names.country), numberAt(answer, names.latitude),
              numberAt(answer, names.longitude)};
  if (!names.place) return info;
  const auto place = answer.find(names.place);
  const QStringList parts = place != answer.end() && place->is_string() ? jsonToText(*place).split(',') : QStringList();
  if (parts.size() != 2) return info;
  info.latitude = numberIn(parts[0]);
  info.longitude = numberIn(parts[1]);
  return info;
}

QCoro::Task<std::optional<IpInfo>> lookupPublicIp(HttpRequestService &http, QList<Deployment::IpService> services,
                                                  QObject *owner) {
  const auto race = std::make_shared<Race>();
  race->requests = new QObject(owner);
  race->running = services.size();
  for (const Deployment::IpService &service : services) detach(ask(http, service, race));
  if (services.isEmpty()) race->winner.succeed({});
  const auto winner = co_await race->winner.join();
  delete race->requests;
  co_return winner;
}
