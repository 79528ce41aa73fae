/*
 * Paints the land for a part of the map. The borders come from a TopoJSON resource: its arcs
 * become lines in map coordinates, the lines are joined to closed outlines, and these are kept
 * with their boxes for all later pictures. Each picture then draws just the outlines that touch
 * its part and are big enough to be seen.
 */
#include "land_picture.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QPainter>
#include <QPolygonF>

#include "node_map.h"

namespace {

using Arcs = QList<QPolygonF>;

// The file tells each point by its distance from the one before.
Arcs readArcs(const QJsonObject &file) {
  // Both pairs have the longitude first, so index 1 is the latitude.
  const QJsonValue transform = file["transform"], scale = transform["scale"], start = transform["translate"];
  const GeoPoint step{.latitude = scale[1].toDouble(), .longitude = scale[0].toDouble()};
  const GeoPoint origin{.latitude = start[1].toDouble(), .longitude = start[0].toDouble()};
  Arcs arcs;
  for (const QJsonValue steps : file["arcs"].toArray()) {
    QPolygonF arc;
    // The sums start anew for each arc: steps [5,3] and [2,-1] give the points (5,3) and (7,2),
    // still to be scaled and moved.
    int x = 0, y = 0;
    for (const QJsonValue point : steps.toArray()) {
      x += point[0].toInt();
      y += point[1].toInt();
      arc.append(placeOnMap(
          {.latitude = origin.latitude + y * step.latitude, .longitude = origin.longitude + x * step.longitude}));
    }
    arcs.append(arc);
  }
  return arcs;
}

// Arcs are shared by neighbours: a negative number means one that is walked backwards.
QPolygonF outlineOf(const QJsonArray &numbers, const Arcs &arcs) {
  QPolygonF outline;
  double turn = 0;  // goes on beyond the date line
  for (const QJsonValue number : numbers) {
    const int index = number.toInt();
    // -1 stands for arc 0 and -3 for arc 2, since 0 has no negative. It is a copy, so that
    // reversing it leaves the neighbour's arc as it is.
    QPolygonF arc = arcs[index < 0 ? -1 - index : index];
    if (index < 0) std::reverse(arc.begin(), arc.end());
    for (const QPointF &point : arc) {
      if (!outline.isEmpty()) {
        // From 0.99 to 0.01 the jump is -0.98, so turn becomes 1 and the point lands at 1.01, not
        // across the whole map.
        const double jump = point.x() + turn - outline.last().x();
        if (std::abs(jump) > 0.5) turn += jump > 0 ? -1 : 1;
      }
      outline.append(point + QPointF(turn, 0));
    }
  }
  // Antarctica goes once around the world: it is closed below the map.
  if (std::abs(outline.last().x() - outline.first().x()) > 0.5)
    outline << QPointF(outline.last().x(), 1.1) << QPointF(outline.first().x(), 1.1);
  outline.squeeze();  // it stays
  return outline;
}

struct Outline {
  QPolygonF points;
  QRectF box;
};

// A hundred thousand points: Qt's reader takes no memory for each.
QList<Outline> readOutlines() {
  QFile file(":/Tarsil/Proxies/world_map/countries-50m.json");
  // Without the file the list stays empty for good, and pictures have no land.
  if (!file.open(QIODevice::ReadOnly)) return {};
  const QJsonObject world = QJsonDocument::fromJson(file.readAll()).object();
  const Arcs arcs = readArcs(world);
  QList<Outline> outlines;
  const auto add = [&](const QJsonArray &rings) {
    for (const QJsonValue ring : rings) {
      const QPolygonF points = outlineOf(ring.toArray(), arcs);
      outlines.append({points, points.boundingRect()});
    }
  };
  for (const QJsonValue country : world["objects"]["countries"]["geometries"].toArray()) {
    const QJsonArray shape = country["arcs"].toArray();
    // A polygon is a list of rings; the other shape is a list of polygons, one level deeper.
    if (country["type"] == "Polygon")
      add(shape);
    else
      for (const QJsonValue polygon : shape) add(polygon.toArray());
  }
  return outlines;
}

QColor shade(int red, int green, int blue, bool dark) {
  // In the dark, 201 becomes 130 and 127 becomes 176: the border is then lighter than the land.
  const auto of = [dark](int channel) { return dark ? qRound(255 - 0.62 * channel) : channel; };
  return QColor(of(red), of(green), of(blue));
}

}  // namespace

QImage drawLand(const QRectF &part, QSize size, double line, bool dark) {
  static const QList<Outline> outlines = readOutlines();
  QImage picture(size, QImage::Format_ARGB32_Premultiplied);
  picture.fill(Qt::transparent);
  QPainter painter(&picture);
  painter.setRenderHint(QPainter::Antialiasing);
  QPen border(shade(127, 151, 166, dark), line);
  border.setCosmetic(true);
  border.setJoinStyle(Qt::BevelJoin);
  painter.setPen(border);
  painter.setBrush(shade(201, 212, 219, dark));

  // With 1000 pixels for half the world, scale is 2000, and a line of 1 pixel makes speck 0.0005.
  // Smaller outlines would be nothing but border.
  const double scale = size.width() / part.width(), speck = line / scale;
  for (const int turn : {-1, 0, 1}) {  // what reaches over the date line stands at both edges
    // Moving the corner back by a turn moves the land forward: a part from 0.9 to 1.1 also shows
    // what lies at 0.05, drawn at 1.05.
    const QPointF corner = part.topLeft() - QPointF(turn, 0);
    painter.setTransform(QTransform::fromScale(scale, scale).translate(-corner.x(), -corner.y()));
    for (const Outline &outline : outlines)
      if (outline.box.intersects({corner, part.size()}) && qMax(outline.box.width(), outline.box.height()) > speck)
        painter.drawPolygon(outline.points);
  }
  return picture;
}
