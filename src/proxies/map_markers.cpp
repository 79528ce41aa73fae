#include "map_markers.h"

#include <QFontMetricsF>
#include <QPainter>
#include <QQuickWindow>
#include <QSGImageNode>

constexpr double reach = 16;        // of the pointer around a marker
constexpr double pictureSide = 36;  // of a marker with its glow
constexpr double nameDistance = 8;

MapMarkers::MapMarkers(QQuickItem *parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  connect(this, &MapMarkers::changed, this, &QQuickItem::polish);
}

void MapMarkers::setMap(NodeMapController *map) {
  m_map = map;
  if (map) connect(map, &NodeMapController::openedChanged, this, &QQuickItem::polish);
  emit changed();
}

void MapMarkers::setCamera(MapCamera *camera) {
  m_camera = camera;
  if (camera) connect(camera, &MapCamera::moved, this, &QQuickItem::polish);
  emit changed();
}

void MapMarkers::geometryChange(const QRectF &now, const QRectF &before) {
  QQuickItem::geometryChange(now, before);
  polish();
}

// Once for all changes of a frame.
void MapMarkers::updatePolish() {
  if (!m_map || !m_camera) return;
  m_markers = shownMarkers();
  const QStringList named = countriesWithRoom();
  if (std::exchange(m_namedCountries, named) != named) emit namedCountriesChanged();
  update();
}

QPointF MapMarkers::onView(QPointF place) const {
  const QRectF world = m_camera->world();
  return world.topLeft() + place * world.width();
}

static QRectF boxAround(QPointF marker, double radius = 5) {
  return {marker - QPointF(radius, radius), 2 * QSizeF(radius, radius)};
}

static bool isIn(const QVariantList &rectangles, const QRectF &box) {
  return std::any_of(rectangles.begin(), rectangles.end(),
                     [&](const QVariant &rectangle) { return rectangle.toRectF().intersects(box); });
}

QList<MapMarkers::Marker> MapMarkers::shownMarkers() const {
  QList<Marker> markers, above;
  const QRectF view = boundingRect().adjusted(-pictureSide, -pictureSide, pictureSide, pictureSide);
  for (const NodeMapEntry &node : m_map->nodes()) {
    const Marker marker{.node = node.name,
                        .at = onView(node.place),
                        .online = node.status == XboardNodeDisplayStatus::online,
                        .current = node.name == m_map->currentNode()};
    if (!view.contains(marker.at) || isIn(m_closed, boxAround(marker.at, 10))) continue;
    (marker.current || node.name == m_map->openedNode() ? above : markers).append(marker);
  }
  if (above.size() > 1 && above[1].current) above.move(0, 1);  // the opened one lies on top
  return markers + above;
}

// A name that another one, a marker or the view's edge would cut waits until one zooms in. Only that of the current
// node's country is there whenever the country is.
QStringList MapMarkers::countriesWithRoom() const {
  QList<QRectF> taken;
  for (const Marker &marker : m_markers) taken.append(boxAround(marker.at));
  for (const QVariant &rectangle : m_taken) taken.append(rectangle.toRectF());

  const QFontMetricsF metrics(m_nameFont);
  const QRectF view = boundingRect().adjusted(4, 0, -4, 0);
  QStringList named;
  for (const QVariant &entry : m_map->countries()) {
    const QVariantMap country = entry.toMap();
    const QString code = country["code"].toString();
    const double width = metrics.horizontalAdvance(country["name"].toString());
    const QPointF at = onView(country["place"].toPointF());
    const QRectF box(at.x() - width / 2, at.y() + nameDistance, width, metrics.height());
    const bool isFree = view.contains(box) && std::none_of(taken.begin(), taken.end(),
                                                           [&](const QRectF &other) { return other.intersects(box); });
    const bool isNeeded = code == m_map->currentCountry() && boundingRect().contains(at);
    if (!(isFree || isNeeded) || isIn(m_closed, box)) continue;
    named.append(code);
    taken.append(box);
  }
  return named;
}

QString MapMarkers::nodeAt(QPointF point) const {
  QString nearest;
  double least = reach;
  for (const Marker &marker : m_markers)
    if (const double distance = QLineF(marker.at, point).length(); distance <= least) {
      nearest = marker.node;
      least = distance;
    }
  return nearest;
}

namespace {

void paintMarker(QPainter &painter, QPointF centre, QColor color, bool current) {
  const double radius = current ? 6 : 4.5, rim = current ? 1.8 : 1.2, glow = current ? 9.5 : 5.5;
  QColor shine = color;
  shine.setAlphaF(current ? 0.55f : 0.3f);
  QRadialGradient light(centre, radius + glow);
  light.setColorAt(radius / (radius + glow), shine);
  light.setColorAt(1, Qt::transparent);
  painter.setPen(Qt::NoPen);
  painter.setBrush(light);
  painter.drawEllipse(centre, radius + glow, radius + glow);

  QColor frame = current ? Qt::white : color;
  if (!current) frame.setAlphaF(0.5f);
  painter.setPen(QPen(frame, rim));
  painter.setBrush(color);
  painter.drawEllipse(centre, radius - rim / 2, radius - rim / 2);
}

struct Look {
  QColor offColor;
  double pixelRatio;
  bool operator==(const Look &) const = default;
};

QRectF pictureOf(bool online, bool current) {
  return {online ? 0 : pictureSide, current ? 0 : pictureSide, pictureSide, pictureSide};
}

QImage picturesFor(const Look &look) {
  QImage pictures((QSizeF(2, 2) * pictureSide * look.pixelRatio).toSize(), QImage::Format_ARGB32_Premultiplied);
  pictures.fill(Qt::transparent);
  QPainter painter(&pictures);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.scale(look.pixelRatio, look.pixelRatio);
  for (const bool online : {true, false})
    for (const bool current : {true, false})
      paintMarker(painter, pictureOf(online, current).center(), online ? QColor("#22c55e") : look.offColor, current);
  return pictures;
}

// All markers share one texture, so the graphics card draws them at once.
// Without a card, what joins a plain node later would be drawn from the window's corner.
struct MarkersNode : QSGTransformNode {
  MarkersNode(QQuickWindow *window, const Look &look)
      : look(look), texture(window->createTextureFromImage(picturesFor(look))) {}

  const Look look;
  const std::unique_ptr<QSGTexture> texture;
};

}  // namespace

QSGNode *MapMarkers::updatePaintNode(QSGNode *old, UpdatePaintNodeData *) {
  const Look look{m_offColor, window()->effectiveDevicePixelRatio()};
  auto *all = static_cast<MarkersNode *>(old);
  if (!all || all->look != look) {
    delete all;
    all = new MarkersNode(window(), look);
  }
  QSGNode *next = all->firstChild();
  for (const Marker &marker : m_markers) {
    auto *node = static_cast<QSGImageNode *>(next);
    if (node) {
      next = node->nextSibling();
    } else {
      node = window()->createImageNode();
      node->setTexture(all->texture.get());
      node->setFiltering(QSGTexture::Linear);
      all->appendChildNode(node);
    }
    const QRectF picture = pictureOf(marker.online, marker.current);
    node->setSourceRect({picture.topLeft() * look.pixelRatio, picture.size() * look.pixelRatio});
    node->setRect({marker.at - QPointF(pictureSide, pictureSide) / 2, picture.size()});
  }
  while (next) {
    const QSGNode *unused = std::exchange(next, next->nextSibling());
    delete unused;  // takes itself out
  }
  return all;
}
