#pragma once

#include <QPainterPath>

#include "painted_shape.h"

// The numbers of a star with rounded points and valleys. Between two stars one can draw any mixture of their numbers,
// also one with 4.3 points.
struct StarNumbers {
  double points = 5;
  double innerRadius = 0.5;  // of the valleys, as a share of the points' radius
  double pointRounding = 0;
  double valleyRounding = 0;
  double squash = 0;  // from 0, as wide as high, to 1, filling the box
};

QPainterPath starPath(const QRectF &box, const StarNumbers &numbers);

// A star in one colour, as the ground of a picture.
class StarShape : public PaintedShape {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(double points MEMBER m_points NOTIFY changed FINAL)
  Q_PROPERTY(double innerRadius MEMBER m_innerRadius NOTIFY changed FINAL)
  Q_PROPERTY(double pointRounding MEMBER m_pointRounding NOTIFY changed FINAL)
  Q_PROPERTY(double valleyRounding MEMBER m_valleyRounding NOTIFY changed FINAL)
  Q_PROPERTY(double squash MEMBER m_squash NOTIFY changed FINAL)
  Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed FINAL)

 public:
  void paint(QPainter *painter) override;

 private:
  double m_points = 5;
  double m_innerRadius = 0.5;
  double m_pointRounding = 0;
  double m_valleyRounding = 0;
  double m_squash = 0;
  QColor m_color;
};
