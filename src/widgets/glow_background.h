#pragma once

#include "painted_shape.h"

// A dark ground with three glows at its edges. Its colours don't follow the theme.
class GlowBackground : public PaintedShape {
  Q_OBJECT
  QML_ELEMENT

 public:
  void paint(QPainter *painter) override;
};
