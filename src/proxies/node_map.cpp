#include "node_map.h"

#include <QtMath>

#include "node_words.h"
#include "record.h"

namespace {

struct Country {
  QString name;
  GeoPoint centre;
};

const QHash<QString, Country> &countries() {
  static const auto table = [] {
    QHash<QString, Country> countries;
    const Json places = nodeWords("places");
    for (const auto &[code, entry] : places.items())
      countries.insert(QString::fromStdString(code),
                       {jsonToText(entry[0]), {entry[1].get<double>(), entry[2].get<double>()}});
    return countries;
  }();
  return table;
}

// Along a spiral, each a little further from the centre than the one before.
GeoPoint besideCentre(const GeoPoint &centre, int number) {
  if (number == 0) return centre;
  const double radius = std::sqrt(number) * 0.75 + 1.3;
  const double angle = number * M_PI * (3 - std::sqrt(5));
  const double longitude = centre.longitude + std::cos(angle) * radius;
  return {qBound(-80.0, centre.latitude + std::sin(angle) * radius, 80.0), std::remainder(longitude, 360)};
}

}  // namespace

QPointF placeOnMap(const GeoPoint &point) {
  const double edge = 85.05112878;  // where the square ends
  const double latitude = qDegreesToRadians(qBound(-edge, point.latitude, edge));
  return {(point.longitude + 180) / 360, 0.5 - std::log(std::tan(M_PI / 4 + latitude / 2)) / (2 * M_PI)};
}

std::optional<GeoPoint> countryCentre(const QString &country) {
  const auto found = countries().constFind(country);
  return found == countries().cend() ? std::nullopt : std::optional(found->centre);
}

QString countryName(const QString &country) { return countries().value(country, {country, {}}).name; }

std::optional<GeoPoint> countryCoordinates(const IpInfo &location) {
  if (location.hasValidLocation()) return GeoPoint{*location.latitude, *location.longitude};
  const QString country = location.countryCode.trimmed().toUpper();
  return country == "CN" ? defaultUserPoint : countryCentre(country);
}

QList<NodeMapEntry> placeNodes(const QList<NodeMapEntry> &nodes) {
  QList<NodeMapEntry> placed;
  QSet<QString> names;
  QHash<QString, int> counts;
  for (const NodeMapEntry &node : nodes) {
    const std::optional<GeoPoint> centre = countryCentre(node.country);
    if (!centre || names.contains(node.name)) continue;
    names.insert(node.name);
    placed.append(node);
    placed.last().place = placeOnMap(besideCentre(*centre, counts[node.country]++));
  }
  return placed;
}
