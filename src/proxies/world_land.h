#pragma once

#include <QImage>
#include <QQuickItem>

#include "map_camera.h"
#include "waiting.h"

// The land under the node map. The part that the camera shows is drawn in the background, as sharp as the screen is;
// until that is done, the picture before it serves.
class WorldLand : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(MapCamera *camera MEMBER m_camera WRITE setCamera NOTIFY changed REQUIRED FINAL)
  Q_PROPERTY(bool dark MEMBER m_dark NOTIFY changed FINAL)

 public:
  explicit WorldLand(QQuickItem *parent = nullptr);

  void setCamera(MapCamera *camera);

 signals:
  void changed();

 protected:
  void geometryChange(const QRectF &now, const QRectF &before) override;
  void updatePolish() override;
  QSGNode *updatePaintNode(QSGNode *old, UpdatePaintNodeData *) override;

 private:
  struct Drawing {
    QRectF part;  // of the world, in shares of its width
    double scale = 0;
    bool dark = false;
  };
  QRectF partIn(const QRectF &view) const;
  Drawing wanted() const;
  bool serves(const Drawing &wanted) const;
  QCoro::Task<> draw();

  MapCamera *m_camera = nullptr;
  bool m_dark = false;

  Drawing m_drawn;
  QImage m_picture;  // until it is on its way to the screen
  bool m_isDrawing = false;
  Existence m_exists;
};
