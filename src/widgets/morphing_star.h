#pragma once

#include <QQuickPaintedItem>

// The star of MorphingLoadingIndicator at one moment.
class MorphingStar : public QQuickPaintedItem {
  Q_OBJECT
  QML_ELEMENT
  // Goes up by one with each shape.
  Q_PROPERTY(double phase MEMBER m_phase NOTIFY changed FINAL)
  Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed FINAL)

 public:
  explicit MorphingStar(QQuickItem *parent = nullptr);
  void paint(QPainter *painter) override;

 signals:
  void changed();

 private:
  double m_phase = 0;
  QColor m_color;
};
