#include "progress_arc.h"

#include <QPainter>

void ProgressArc::paint(QPainter *painter) {
  // With a free margin, or the picture's edges are seen when it turns.
  const double inset = m_stroke / 2 + 1;
  painter->setPen(QPen(m_color, m_stroke, Qt::SolidLine, Qt::RoundCap));
  painter->drawArc(boundingRect().adjusted(inset, inset, -inset, -inset), 90 * 16, -qRound(360 * 16 * m_share));
}
