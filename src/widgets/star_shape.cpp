#include "star_shape.h"

#include <QPainter>
#include <QtMath>

namespace {

struct Corner {
  QPointF place;
  double rounding;
};

QPointF between(const QPointF &from, const QPointF &to, double share) { return from + (to - from) * share; }

// Points and valleys in turn, on a circle with the radius 1. A part of a point is a lower and narrower one.
QList<Corner> cornersOf(const StarNumbers &star) {
  const double turn = 2 * M_PI / star.points;
  const auto at = [](double angle, double radius) {
    return QPointF(std::sin(angle) * radius, -std::cos(angle) * radius);
  };
  QList<Corner> corners;
  for (double begun = 0; begun < star.points - 0.001; ++begun) {
    const double whole = std::min(1.0, star.points - begun);
    const double height = star.innerRadius + (1 - star.innerRadius) * whole;
    const double start = begun - 0.5;
    corners.append({at((start + whole / 2) * turn, height), star.pointRounding});
    corners.append({at((start + whole) * turn, star.innerRadius), star.valleyRounding});
  }
  return corners;
}

}  // namespace

QPainterPath starPath(const QRectF &box, const StarNumbers &star) {
  const QList<Corner> corners = cornersOf(star);
  const auto neighbour = [&](int i) { return corners[(i + corners.size()) % corners.size()].place; };
  QPainterPath path;
  for (int i = 0; i < corners.size(); ++i) {
    const auto &[corner, rounding] = corners[i];
    const QPointF begin = between(corner, neighbour(i - 1), rounding / 2);
    const QPointF end = between(corner, neighbour(i + 1), rounding / 2);
    if (i == 0)
      path.moveTo(begin);
    else
      path.lineTo(begin);
    path.quadTo(corner, end);
  }
  path.closeSubpath();

  const double side = std::min(box.width(), box.height());
  const auto radius = [&](double length) { return (side + (length - side) * star.squash) / 2; };
  return QTransform::fromScale(radius(box.width()), radius(box.height())).map(path).translated(box.center());
}

void StarShape::paint(QPainter *painter) {
  painter->fillPath(starPath(boundingRect(), {m_points, m_innerRadius, m_pointRounding, m_valleyRounding, m_squash}),
                    m_color);
}
