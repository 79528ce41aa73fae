#pragma once

#include <QQuickItem>

// Puts controls beside each other, and on more lines where they don't fit. None becomes wider than the row.
class WrapRow : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(qreal spacing MEMBER m_spacing NOTIFY changed FINAL)
  // Whether each line ends at the right edge.
  Q_PROPERTY(bool toRight MEMBER m_toRight NOTIFY changed FINAL)

 public:
  explicit WrapRow(QQuickItem *parent = nullptr);
  // Its items outlive it a little, and would still ask it to arrange them.
  ~WrapRow() override;

 signals:
  void changed();

 protected:
  void itemChange(ItemChange change, const ItemChangeData &data) override;
  void geometryChange(const QRectF &next, const QRectF &previous) override;
  void componentComplete() override;

 private:
  void arrange();
  void placeAll();
  void placeLine(const QList<QQuickItem *> &line, qreal lineWidth, qreal top, qreal height);

  qreal m_spacing = 8;
  bool m_toRight = false;
  bool m_isArranging = false;
  bool m_isOutdated = false;
};
