#pragma once

#include <QQuickPaintedItem>

// A part of a ring, from the top clockwise.
class ProgressArc : public QQuickPaintedItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(double share MEMBER m_share NOTIFY changed FINAL)
  Q_PROPERTY(double stroke MEMBER m_stroke NOTIFY changed FINAL)
  Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed FINAL)

 public:
  explicit ProgressArc(QQuickItem *parent = nullptr);
  void paint(QPainter *painter) override;

 signals:
  void changed();

 private:
  double m_share = 1;
  double m_stroke = 3;
  QColor m_color;
};
