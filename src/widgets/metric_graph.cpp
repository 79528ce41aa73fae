#include "metric_graph.h"

#include <QPainter>

constexpr qsizetype shownValues = 60;
constexpr double stroke = 2;

QPolygonF metricLine(const QList<double> &values, const QSizeF &size) {
  const QList<double> shown = values.last(std::min(values.size(), shownValues));
  if (shown.isEmpty()) return {};
  const double highest = *std::max_element(shown.begin(), shown.end());
  const double step = shown.size() > 1 ? size.width() / double(shown.size() - 1) : 0;
  QPolygonF line;
  for (const double value : shown) {
    const double share = highest > 0 ? std::max(0.0, value / highest) : 0;
    const double x = shown.size() > 1 ? step * double(line.size()) : size.width();
    line.append({x, size.height() - stroke / 2 - share * (size.height() - stroke)});
  }
  return line;
}

void MetricGraph::paint(QPainter *painter) {
  QColor base = m_baseColor;
  base.setAlphaF(0.55f * base.alphaF());
  painter->fillRect(QRectF(0, height() - 1, width(), 1), base);
  painter->setPen(QPen(m_color, stroke, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
  const QPolygonF line = metricLine(m_values, size());
  if (line.size() == 1)
    painter->drawPoint(line.first());
  else
    painter->drawPolyline(line);
}
