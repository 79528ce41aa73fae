#pragma once

#include <QFont>
#include <QQuickItem>

#include "map_camera.h"
#include "node_map_controller.h"

// The markers of a node map. They are one item, so that thousands of them move with the map. It also tells which
// countries have room for their name.
class MapMarkers : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(NodeMapController *map MEMBER m_map WRITE setMap NOTIFY changed REQUIRED FINAL)
  Q_PROPERTY(MapCamera *camera MEMBER m_camera WRITE setCamera NOTIFY changed REQUIRED FINAL)
  Q_PROPERTY(QColor offColor MEMBER m_offColor NOTIFY changed FINAL)  // of nodes that aren't online
  Q_PROPERTY(QFont nameFont MEMBER m_nameFont NOTIFY changed FINAL)
  // Rectangles of the view: in the first neither markers nor names are shown, the others are closed to names alone.
  Q_PROPERTY(QVariantList closed MEMBER m_closed NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList taken MEMBER m_taken NOTIFY changed FINAL)
  Q_PROPERTY(QStringList namedCountries READ namedCountries NOTIFY namedCountriesChanged FINAL)

 public:
  explicit MapMarkers(QQuickItem *parent = nullptr);

  void setMap(NodeMapController *map);
  void setCamera(MapCamera *camera);
  const QStringList &namedCountries() const { return m_namedCountries; }

  // The node whose marker is nearest, if one is in reach of the pointer; else empty.
  Q_INVOKABLE QString nodeAt(QPointF point) const;

 signals:
  void changed();
  void namedCountriesChanged();

 protected:
  void geometryChange(const QRectF &now, const QRectF &before) override;
  void updatePolish() override;
  QSGNode *updatePaintNode(QSGNode *old, UpdatePaintNodeData *) override;

 private:
  struct Marker {
    QString node;
    QPointF at;
    bool online;
    bool current;
  };

  QPointF onView(QPointF place) const;
  QList<Marker> shownMarkers() const;
  QStringList countriesWithRoom() const;

  NodeMapController *m_map = nullptr;
  MapCamera *m_camera = nullptr;
  QColor m_offColor = Qt::black;
  QFont m_nameFont;
  QVariantList m_closed;
  QVariantList m_taken;

  QList<Marker> m_markers;  // the last one on top
  QStringList m_namedCountries;
};
