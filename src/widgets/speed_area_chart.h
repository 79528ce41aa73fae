#pragma once

#include <QColor>

#include "painted_shape.h"

// A smooth line above a filled ground. While `progress` goes from 0 to 1 it changes from the earlier points to the new
// ones. Points are shares of the chart: x to the right, y upwards.
class SpeedAreaChart : public PaintedShape {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QList<QPointF> earlier MEMBER m_earlier NOTIFY changed FINAL)
  Q_PROPERTY(QList<QPointF> points MEMBER m_points NOTIFY changed FINAL)
  Q_PROPERTY(double progress MEMBER m_progress NOTIFY changed FINAL)
  Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed FINAL)

 public:
  void paint(QPainter *painter) override;

 private:
  QList<QPointF> m_earlier;
  QList<QPointF> m_points;
  double m_progress = 1;
  QColor m_color;
};
