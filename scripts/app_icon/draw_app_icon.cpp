#include <QGuiApplication>
#include <QPainter>

#include "shield_mark.h"

// Draws the application's icon in one size: draw_app_icon 512 icon.png
int main(int argc, char **argv) {
  qputenv("QT_QPA_PLATFORM", "offscreen");
  const QGuiApplication application(argc, argv);
  const int size = application.arguments().value(1).toInt();
  QImage icon(size, size, QImage::Format_ARGB32_Premultiplied);
  icon.fill(Qt::transparent);

  // The system leaves a tenth free around every icon.
  QPainter painter(&icon);
  painter.setRenderHint(QPainter::Antialiasing);
  const QRectF ground = QRectF(icon.rect()).marginsRemoved(QMarginsF(1, 1, 1, 1) * (size * 0.1));
  QLinearGradient gradient(ground.topLeft(), ground.bottomLeft());
  gradient.setColorAt(0, "#1b6285");
  gradient.setColorAt(1, "#0a3a50");
  painter.setPen(Qt::NoPen);
  painter.setBrush(gradient);
  painter.drawRoundedRect(ground, ground.width() * 0.225, ground.height() * 0.225);

  const QSizeF shield = ground.size() * 0.6;
  painter.translate(ground.center() - QPointF(shield.width(), shield.height()) / 2);
  drawShield(painter, shield, "#ffc342", 2.4);
  painter.end();
  return icon.save(application.arguments().value(2)) ? 0 : 1;
}
