#pragma once

#include <QQuickPaintedItem>

// The brand's outlined shield in any size and colour.
class ShieldMark : public QQuickPaintedItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QColor color MEMBER m_color NOTIFY colorChanged)

 public:
  ShieldMark();
  void paint(QPainter *painter) override;

 signals:
  void colorChanged();

 private:
  QColor m_color;
};
