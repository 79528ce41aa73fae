#include "cloudflare_optimize_config.h"

#include <QUrl>
#include <cmath>

#include "ip_address.h"

namespace {

int numberIn(const Json &value, int fallback, int least, int most) {
  double number = fallback;
  if (value.is_number()) number = std::trunc(value.get<double>());
  if (value.is_string()) {
    bool isNumber = false;
    const qlonglong read = jsonToText(value).trimmed().toLongLong(&isNumber);
    if (isNumber) number = double(read);
  }
  return int(qBound<double>(least, number, most));
}

// A plain name with a dot, without port and path.
bool isDomain(const QString &name) {
  return name.contains('.') && !name.contains("..") && QUrl("https://" + name).host(QUrl::FullyEncoded) == name;
}

CloudflareOptimizeTarget targetFrom(const Json &entry) {
  const Json name = entry.is_object() ? memberOf(entry, "domain") : entry;
  return {.domain = name.is_string() ? jsonToText(name).trimmed().toLower() : QString(),
          .port = numberIn(memberOf(entry, "port"), 443, 1, 65535)};
}

}  // namespace

CloudflareOptimizeConfig parseOptimizeConfig(const Json &payload) {
  const Json settings = memberOf(payload, "cfOptimize");
  CloudflareOptimizeConfig config;
  for (const Json &entry : memberOf(settings, "targets").is_array() ? settings["targets"] : Json::array()) {
    const CloudflareOptimizeTarget target = targetFrom(entry);
    const bool isKnown = std::any_of(config.targets.begin(), config.targets.end(),
                                     [&](const auto &other) { return other.domain == target.domain; });
    if (isDomain(target.domain) && !isKnown) config.targets.append(target);
  }
  for (const Json &entry : memberOf(settings, "candidateIps").is_array() ? settings["candidateIps"] : Json::array()) {
    const QString address = entry.is_string() ? jsonToText(entry).trimmed() : QString();
    if (ipv4FromText(address) && !config.candidateIps.contains(address)) config.candidateIps.append(address);
  }
  config.candidateCount = numberIn(memberOf(settings, "candidateCount"), config.candidateCount, 10, 200);
  config.downloadBytes = numberIn(memberOf(settings, "downloadBytes"), config.downloadBytes, 250000, 10000000);
  config.topCount = numberIn(memberOf(settings, "topCount"), config.topCount, 1, 10);
  return config;
}
