#include "speed_area_chart.h"

#include <QPainter>
#include <QPainterPath>

// Bends at each point, and passes halfway between them.
static QPainterPath smoothLine(const QPolygonF &points) {
  QPainterPath line(points.first());
  for (qsizetype i = 1; i < points.size() - 1; ++i) line.quadTo(points[i], (points[i] + points[i + 1]) / 2);
  line.lineTo(points.last());
  return line;
}

void SpeedAreaChart::paint(QPainter *painter) {
  if (m_points.isEmpty()) return;
  QPolygonF points;
  for (qsizetype i = 0; i < m_points.size(); ++i) {
    const QPointF earlier = m_earlier.value(i, m_points[i]);
    const QPointF share = earlier + m_progress * (m_points[i] - earlier);
    points << QPointF(share.x() * width(), (1 - share.y()) * 0.7 * height());
  }
  const QPainterPath line = smoothLine(points);

  // A little lower than the chart, so that its edge isn't seen.
  const double bottom = height() + 4;
  QPainterPath area = line;
  area.lineTo(width(), bottom);
  area.lineTo(0, bottom);
  QLinearGradient fill(0, 0, 0, bottom);
  QColor faint = m_color;
  faint.setAlphaF(0.38f);
  fill.setColorAt(0, faint);
  faint.setAlphaF(0.1f);
  fill.setColorAt(1, faint);
  painter->fillPath(area, fill);
  painter->strokePath(line, QPen(m_color, 2, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
}
