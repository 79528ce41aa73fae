#pragma once

#include <QQmlEngine>
#include <QQuickPaintedItem>

// Something that is painted with smooth edges, and anew when one of its properties changes.
class PaintedShape : public QQuickPaintedItem {
  Q_OBJECT
  QML_ANONYMOUS

 public:
  PaintedShape() {
    setAntialiasing(true);
    connect(this, &PaintedShape::changed, this, [this] { update(); });
  }

 signals:
  void changed();
};
