#include "shield_mark.h"

#include <QPainter>
#include <QPainterPath>

ShieldMark::ShieldMark() {
  connect(this, &ShieldMark::colorChanged, this, [this] { update(); });
}

void ShieldMark::paint(QPainter *painter) {
  // Drawn on a square of 24.
  QPainterPath shield(QPointF(12, 2.2));
  shield.lineTo(20, 5.2);
  shield.lineTo(20, 11.1);
  shield.cubicTo(20, 16.1, 16.6, 20.7, 12, 21.9);
  shield.cubicTo(7.4, 20.7, 4, 16.1, 4, 11.1);
  shield.lineTo(4, 5.2);
  shield.closeSubpath();

  painter->setRenderHint(QPainter::Antialiasing);
  painter->scale(width() / 24, height() / 24);
  painter->setPen(QPen(m_color, 2, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
  painter->drawPath(shield);
}
