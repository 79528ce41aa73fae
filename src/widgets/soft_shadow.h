#pragma once

#include <QQuickItem>

// The shadow of a raised panel of the same size, or with a colour its glow. One small picture, stretched between its
// corners: it costs no effect.
class SoftShadow : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(int radius MEMBER m_radius NOTIFY shapeChanged FINAL)
  Q_PROPERTY(int elevation MEMBER m_elevation NOTIFY shapeChanged FINAL)
  Q_PROPERTY(QColor color MEMBER m_color NOTIFY shapeChanged FINAL)

 public:
  explicit SoftShadow(QQuickItem *parent = nullptr);

 signals:
  void shapeChanged();

 protected:
  QSGNode *updatePaintNode(QSGNode *old, UpdatePaintNodeData *) override;

 private:
  int m_radius = 0;
  int m_elevation = 6;
  QColor m_color = Qt::black;
  // What the picture was made for.
  std::tuple<int, int, QRgb> m_drawn;
};
