#pragma once

#include <QPointF>

#include "node_status.h"
#include "records/view_states.h"

// Where countries, nodes and the user stand on the map of the world.

struct GeoPoint {  // in degrees
  double latitude = 0;
  double longitude = 0;
};

// In shares of the map's width, from its upper left corner. The map is a square.
QPointF placeOnMap(const GeoPoint &point);

// None for a country that the map doesn't know.
std::optional<GeoPoint> countryCentre(const QString &country);
// In English, as the map shows it; else the code.
QString countryName(const QString &country);

// A location without coordinates stands for its country.
std::optional<GeoPoint> countryCoordinates(const IpInfo &location);
// For the user, while nobody knows where he is.
inline constexpr GeoPoint defaultUserPoint{39.9042, 116.4074};

struct NodeMapEntry {
  QString name;
  QString country;  // its code
  XboardNodeDisplayStatus status = XboardNodeDisplayStatus::unknown;
  QPointF place = {};
};

// Gives the nodes their places: the first of a country stands in its centre, the others around it. Nodes whose country
// the map doesn't know are left out, and so is a name that comes again.
QList<NodeMapEntry> placeNodes(const QList<NodeMapEntry> &nodes);
