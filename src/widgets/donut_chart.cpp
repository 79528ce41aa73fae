#include "donut_chart.h"

#include <QPainter>
#include <QtMath>
#include <numeric>

static double magnitude(double value) { return value >= 0.1 ? 1 + std::log10(value) : 0; }

QList<double> mixedShares(const QList<double> &earlier, const QList<double> &values, double progress) {
  if (earlier.size() != values.size()) return values;
  QList<double> mixed;
  for (qsizetype i = 0; i < values.size(); ++i) {
    const double size = std::lerp(magnitude(earlier[i]), magnitude(values[i]), progress);
    mixed << (size > 0 ? std::pow(10, size - 1) : 0) + 1;
  }
  return mixed;
}

QList<DonutArc> donutArcs(const QList<double> &values, double diameter, double stroke) {
  const double sum = std::accumulate(values.begin(), values.end(), 0.0);
  if (sum <= 0 || diameter < stroke) return {};
  // The arcs have round ends.
  const double gap = qRadiansToDegrees(2.4 * std::asin(stroke / diameter));
  const double room = 360 - double(values.size()) * gap;
  QList<DonutArc> arcs;
  double start = gap / 2;
  for (const double value : values) {
    const double sweep = std::max(0.0, value / sum * room);
    arcs << DonutArc{start, sweep};
    if (sweep > 0) start += sweep + gap;
  }
  return arcs;
}

void DonutChart::paint(QPainter *painter) {
  const double diameter = std::min(width(), height()) - m_stroke;
  const QList<DonutArc> arcs = donutArcs(mixedShares(m_earlier, m_values, m_progress), diameter, m_stroke);
  const QRectF ring(QPointF(width() - diameter, height() - diameter) / 2, QSizeF(diameter, diameter));
  for (qsizetype i = 0; i < std::min(arcs.size(), m_colors.size()); ++i) {
    if (arcs[i].sweep <= 0) continue;
    painter->setPen(QPen(m_colors[i], m_stroke, Qt::SolidLine, Qt::RoundCap));
    painter->drawArc(ring, qRound(16 * (90 - arcs[i].start)), -qRound(16 * arcs[i].sweep));
  }
}
