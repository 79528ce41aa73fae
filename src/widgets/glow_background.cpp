#include "glow_background.h"

#include <QPainter>

void GlowBackground::paint(QPainter *painter) {
  QLinearGradient ground({0, 0}, {width(), height()});
  ground.setStops({{0, 0xff141155}, {0.5, 0xff10022f}, {1, 0xff07005a}});
  painter->fillRect(boundingRect(), ground);

  // In shares of the ground.
  struct Glow {
    QPointF middle;
    QSizeF size;
    QRgb inner, outer;
  };
  static constexpr Glow glows[] = {
      {{0.66, -0.02}, {0.88, 0.25}, 0xff1abde0, 0xffe53173},
      {{-0.08, 0.48}, {0.72, 0.28}, 0xff00d8f1, 0xff1157d1},
      {{0.20, 1.03}, {0.76, 0.32}, 0xff08d7e8, 0xff1328be},
  };
  painter->setPen(Qt::NoPen);
  for (const Glow &glow : glows) {
    QRadialGradient light({-0.2, -0.2}, 0.9);
    light.setStops({{0, glow.inner}, {0.48, glow.outer}, {1, Qt::transparent}});
    painter->save();
    painter->translate(glow.middle.x() * width(), glow.middle.y() * height());
    painter->scale(glow.size.width() * width() / 2, glow.size.height() * height() / 2);
    painter->setBrush(light);
    painter->drawEllipse(QPointF(), 1, 1);
    painter->restore();
  }
}
