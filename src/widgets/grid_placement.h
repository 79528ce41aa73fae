#pragma once

#include <QPointF>
#include <QQmlEngine>
#include <QSizeF>

// Where tiles of several sizes lie in a grid: each as high as it fits, and there as far left, in the order in which
// they come. `spacing` is free between them.
QList<QPointF> placeTiles(const QList<QSizeF> &tiles, qreal gridWidth, qreal spacing);

class GridPlacement : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON

 public:
  // Sizes to positions.
  Q_INVOKABLE static QVariantList place(const QVariantList &tiles, qreal gridWidth, qreal spacing);
};
