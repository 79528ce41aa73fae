#pragma once

#include <QColor>

#include "painted_shape.h"

// Shares of a whole as a ring. While `progress` goes from 0 to 1 it changes from the earlier values to the new ones.
class DonutChart : public PaintedShape {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QList<double> earlier MEMBER m_earlier NOTIFY changed FINAL)
  Q_PROPERTY(QList<double> values MEMBER m_values NOTIFY changed FINAL)
  Q_PROPERTY(QList<QColor> colors MEMBER m_colors NOTIFY changed FINAL)
  Q_PROPERTY(double progress MEMBER m_progress NOTIFY changed FINAL)
  Q_PROPERTY(double stroke MEMBER m_stroke NOTIFY changed FINAL)

 public:
  void paint(QPainter *painter) override;

 private:
  QList<double> m_earlier;
  QList<double> m_values;
  QList<QColor> m_colors;
  double m_progress = 1;
  double m_stroke = 10;
};

// What the ring shows on the way. Sizes differ by powers of ten, so they change by their logarithms.
QList<double> mixedShares(const QList<double> &earlier, const QList<double> &values, double progress);

struct DonutArc {
  double start;  // degrees from the top, clockwise
  double sweep;  // 0 if it isn't drawn
  bool operator==(const DonutArc &) const = default;
};
// None where the ring has no room for its stroke. The diameter is that of the stroke's middle.
QList<DonutArc> donutArcs(const QList<double> &values, double diameter, double stroke);
