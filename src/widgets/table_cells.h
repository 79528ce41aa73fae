#pragma once

#include <QQuickItem>

// Puts its items into the columns of a table, each with its share of the width. Texts fill their cell; others are as
// wide as they want, but no wider.
class TableCells : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QList<double> shares MEMBER m_shares NOTIFY changed FINAL)
  // The columns whose content ends at the right, such as sums.
  Q_PROPERTY(QList<int> toRight MEMBER m_toRight NOTIFY changed FINAL)
  Q_PROPERTY(double spacing MEMBER m_spacing NOTIFY changed FINAL)

 public:
  explicit TableCells(QQuickItem *parent = nullptr);

 signals:
  void changed();

 protected:
  void itemChange(ItemChange change, const ItemChangeData &data) override;
  void geometryChange(const QRectF &next, const QRectF &previous) override;
  void updatePolish() override;

 private:
  QList<double> m_shares;
  QList<int> m_toRight;
  double m_spacing = 16;
};
