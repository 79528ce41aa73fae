#include "soft_shadow.h"

#include <QQuickWindow>
#include <QSGNinePatchNode>
#include <QtMath>

namespace {

// How far the shadow reaches beyond its panel.
int reachOf(int elevation) { return qRound(5.6 * elevation); }

// Four corners and one pixel between them.
QImage shadowPicture(int radius, int elevation, QRgb color) {
  const int reach = reachOf(elevation);
  const int corner = reach + radius;
  const int size = 2 * corner + 1;
  QImage picture(size, size, QImage::Format_ARGB32_Premultiplied);
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x) {
      const double distance = std::hypot(x - corner, y - corner) - radius;
      const double share = qBound(0.0, (reach - distance) / (9.1 * elevation), 1.0);
      picture.setPixel(x, y, qPremultiply((color & RGB_MASK) | QRgb(qRound(255 * share * share)) << 24));
    }
  return picture;
}

}  // namespace

SoftShadow::SoftShadow(QQuickItem *parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  connect(this, &SoftShadow::shapeChanged, this, [this] { update(); });
}

QSGNode *SoftShadow::updatePaintNode(QSGNode *old, UpdatePaintNodeData *) {
  auto *node = static_cast<QSGNinePatchNode *>(old);
  if (!node) node = window()->createNinePatchNode();
  const int radius = qMin(m_radius, int(qMin(width(), height()) / 2));
  if (std::tuple shape(radius, m_elevation, m_color.rgb()); std::exchange(m_drawn, shape) != shape || !old)
    node->setTexture(window()->createTextureFromImage(std::apply(shadowPicture, shape)));
  const int reach = reachOf(m_elevation), corner = reach + radius;
  node->setBounds(boundingRect().adjusted(-reach, -reach, reach, reach).translated(0, m_elevation / 2.0));
  node->setDevicePixelRatio(1);
  node->setPadding(corner, corner, corner, corner);
  node->update();
  return node;
}
