#include "connections.h"

PlainFields Metadata::fields() {
  static const auto list = plainFields(
      Field{"uid", &Metadata::uid}, Field{"network", &Metadata::network}, Field{"sourceIP", &Metadata::sourceIP},
      Field{"sourcePort", &Metadata::sourcePort}, Field{"destinationIP", &Metadata::destinationIP},
      Field{"destinationPort", &Metadata::destinationPort}, Field{"host", &Metadata::host},
      Field{"dnsMode", &Metadata::dnsMode}, Field{"process", &Metadata::process},
      Field{"processPath", &Metadata::processPath}, Field{"remoteDestination", &Metadata::remoteDestination},
      Field{"sourceGeoIP", &Metadata::sourceGeoIP}, Field{"destinationGeoIP", &Metadata::destinationGeoIP},
      Field{"destinationIPASN", &Metadata::destinationIPASN}, Field{"sourceIPASN", &Metadata::sourceIPASN},
      Field{"specialRules", &Metadata::specialRules}, Field{"specialProxy", &Metadata::specialProxy});
  return list;
}

PlainFields TrackerInfo::fields() {
  static const auto list = plainFields(
      Field{"id", &TrackerInfo::id}.required(), Field{"upload", &TrackerInfo::upload},
      Field{"download", &TrackerInfo::download}, Field{"start", &TrackerInfo::start}.required(),
      Field{"metadata", &TrackerInfo::metadata}.required(), Field{"chains", &TrackerInfo::chains}.required(),
      Field{"rule", &TrackerInfo::rule}.required(), Field{"rulePayload", &TrackerInfo::rulePayload}.required(),
      Field{"downloadSpeed", &TrackerInfo::downloadSpeed}, Field{"uploadSpeed", &TrackerInfo::uploadSpeed});
  return list;
}

PlainFields Traffic::fields() {
  static const auto list = plainFields(Field{"up", &Traffic::up}, Field{"down", &Traffic::down});
  return list;
}

bool Metadata::operator==(const Metadata &) const = default;
bool TrackerInfo::operator==(const TrackerInfo &) const = default;
bool Traffic::operator==(const Traffic &) const = default;
