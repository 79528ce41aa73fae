/*
 * Turns a centre and a zoom into the place of the square world in the view, and moves both for
 * dragging and zooming.
 */
#include "map_camera.h"

QRectF MapCamera::world() const {
  // A view of 800 by 400 gives 800 at zoom 1 and 3200 at zoom 3.
  const double width = qMax(m_view.width(), m_view.height()) * std::pow(2, m_zoom - 1);
  return {qBound(m_view.width() - width, m_view.width() / 2 - m_centre.x() * width, 0.0),
          qBound(m_view.height() - width, m_view.height() / 2 - m_centre.y() * width, 0.0), width, width};
}

QPointF MapCamera::centre() const {
  const QRectF shown = world();
  // A view without a size would mean dividing by zero.
  if (shown.isEmpty()) return m_centre;
  return (QPointF(m_view.width(), m_view.height()) / 2 - shown.topLeft()) / shown.width();
}

void MapCamera::setCentre(QPointF centre) {
  m_centre = centre;
  emit moved();
}

void MapCamera::setZoom(double zoom) {
  m_zoom = qBound(1.0, zoom, 5.0);
  emit moved();
}

void MapCamera::drag(double x, double y) { setCentre(centre() - QPointF(x, y) / world().width()); }

void MapCamera::zoomAt(QPointF point, double zoom) {
  // Taken before the zoom changes world().
  const QPointF before = (point - world().topLeft()) / world().width();
  const QPointF beside = point - QPointF(m_view.width(), m_view.height()) / 2;
  setZoom(zoom);
  setCentre(before - beside / world().width());
}
