#pragma once

#include <QColor>

#include "painted_shape.h"

// The course of a rate: the last 60 values, the highest of which reaches the top. It is drawn anew only when they
// change.
class MetricGraph : public PaintedShape {
  Q_OBJECT
  QML_ELEMENT
  // The oldest one first.
  Q_PROPERTY(QList<double> values MEMBER m_values NOTIFY changed FINAL)
  Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed FINAL)
  Q_PROPERTY(QColor baseColor MEMBER m_baseColor NOTIFY changed FINAL)

 public:
  void paint(QPainter *painter) override;

 private:
  QList<double> m_values;
  QColor m_color;
  QColor m_baseColor;
};

// Where the values lie in a box of this size. The line keeps within it, and is flat while nothing runs.
QPolygonF metricLine(const QList<double> &values, const QSizeF &size);
