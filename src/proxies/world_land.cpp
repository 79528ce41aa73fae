#include "world_land.h"

#include <QQuickWindow>
#include <QSGImageNode>

#include "land_picture.h"
#include "worker.h"

constexpr double most = 4e6;  // pixels, which take 16 MB

WorldLand::WorldLand(QQuickItem *parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  connect(this, &WorldLand::changed, this, &QQuickItem::polish);
}

void WorldLand::setCamera(MapCamera *camera) {
  m_camera = camera;
  if (camera) connect(camera, &MapCamera::moved, this, &QQuickItem::polish);
  emit changed();
}

void WorldLand::geometryChange(const QRectF &now, const QRectF &before) {
  QQuickItem::geometryChange(now, before);
  polish();
}

void WorldLand::updatePolish() {
  if (!m_camera || boundingRect().isEmpty()) return;
  if (!m_isDrawing) detach(draw());
  update();
}

QRectF WorldLand::partIn(const QRectF &view) const {
  const QRectF world = m_camera->world();
  return QRectF((view.topLeft() - world.topLeft()) / world.width(), view.size() / world.width()) & QRectF(0, 0, 1, 1);
}

// A little more than the view, so that there is land already when the map is dragged.
WorldLand::Drawing WorldLand::wanted() const {
  const QRectF view = boundingRect();
  const QRectF part = partIn(view.adjusted(-view.width() / 8, -view.height() / 8, view.width() / 8, view.height() / 8));
  const double sharp = m_camera->world().width() * window()->effectiveDevicePixelRatio();
  return {part, qMin(sharp, std::sqrt(most / (part.width() * part.height()))), m_dark};
}

bool WorldLand::serves(const Drawing &wanted) const {
  return m_drawn.dark == wanted.dark && m_drawn.part.contains(partIn(boundingRect())) &&
         std::abs(m_drawn.scale / wanted.scale - 1) < 0.05;
}

// Draws again until nothing has moved meanwhile.
QCoro::Task<> WorldLand::draw() {
  m_isDrawing = true;
  while (window() && m_camera && !boundingRect().isEmpty()) {
    const Drawing next = wanted();
    if (serves(next)) break;
    const QSize size = (next.part.size() * next.scale).toSize().expandedTo({1, 1});
    const double line = next.scale / m_camera->world().width();
    m_picture = co_await whileWanted(m_exists, onWorker([=] { return drawLand(next.part, size, line, next.dark); }));
    m_drawn = next;
    update();
  }
  m_isDrawing = false;
}

QSGNode *WorldLand::updatePaintNode(QSGNode *old, UpdatePaintNodeData *) {
  auto *node = static_cast<QSGImageNode *>(old);
  if (!node && m_picture.isNull()) {
    if (m_isDrawing) return nullptr;
    m_drawn = {};  // the window has given it back while it was hidden
    QMetaObject::invokeMethod(this, &QQuickItem::polish, Qt::QueuedConnection);
    return nullptr;
  }
  if (!node) {
    node = window()->createImageNode();
    node->setFiltering(QSGTexture::Linear);
    node->setOwnsTexture(true);
  }
  if (!m_picture.isNull()) node->setTexture(window()->createTextureFromImage(std::exchange(m_picture, {})));
  const QRectF world = m_camera->world();
  node->setRect({world.topLeft() + m_drawn.part.topLeft() * world.width(), m_drawn.part.size() * world.width()});
  return node;
}
