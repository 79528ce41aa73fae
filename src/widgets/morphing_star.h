#pragma once

#include "painted_shape.h"

// The star of MorphingLoadingIndicator at one moment.
class MorphingStar : public PaintedShape {
  Q_OBJECT
  QML_ELEMENT
  // Goes up by one with each shape.
  Q_PROPERTY(double phase MEMBER m_phase NOTIFY changed FINAL)
  Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed FINAL)

 public:
  void paint(QPainter *painter) override;

 private:
  double m_phase = 0;
  QColor m_color;
};
