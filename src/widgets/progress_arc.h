#pragma once

#include "painted_shape.h"

// A part of a ring, from the top clockwise.
class ProgressArc : public PaintedShape {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(double share MEMBER m_share NOTIFY changed FINAL)
  Q_PROPERTY(double stroke MEMBER m_stroke NOTIFY changed FINAL)
  Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed FINAL)

 public:
  void paint(QPainter *painter) override;

 private:
  double m_share = 1;
  double m_stroke = 3;
  QColor m_color;
};
