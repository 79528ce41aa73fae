#include "table_cells.h"

#include <numeric>

TableCells::TableCells(QQuickItem *parent) : QQuickItem(parent) {
  connect(this, &TableCells::changed, this, &TableCells::polish);
}

void TableCells::itemChange(ItemChange change, const ItemChangeData &data) {
  QQuickItem::itemChange(change, data);
  if (change == ItemChildAddedChange)
    for (const auto signal : {&QQuickItem::implicitWidthChanged, &QQuickItem::implicitHeightChanged})
      connect(data.item, signal, this, &TableCells::polish);
  if (change == ItemChildRemovedChange) data.item->disconnect(this);
  polish();
}

void TableCells::geometryChange(const QRectF &next, const QRectF &previous) {
  QQuickItem::geometryChange(next, previous);
  polish();
}

void TableCells::updatePolish() {
  QList<QQuickItem *> cells = childItems();
  cells.removeIf([](const QQuickItem *item) { return item->inherits("QQuickRepeater"); });
  const qsizetype count = std::min(cells.size(), m_shares.size());
  const double unit =
      (width() - m_spacing * double(m_shares.size() - 1)) / std::accumulate(m_shares.begin(), m_shares.end(), 0.0);
  double left = 0, highest = 0;
  for (int i = 0; i < count; ++i) {
    QQuickItem *cell = cells[i];
    const double room = std::max(0.0, m_shares[i] * unit);
    const bool isToRight = m_toRight.contains(i);
    const bool isText = cell->property("horizontalAlignment").isValid();
    cell->setWidth(isText ? room : std::min(cell->implicitWidth(), room));
    if (isText && isToRight) cell->setProperty("horizontalAlignment", Qt::AlignRight);
    cell->setPosition({isToRight ? left + room - cell->width() : left, (height() - cell->height()) / 2});
    left += room + m_spacing;
    highest = std::max(highest, cell->height());
  }
  setImplicitHeight(highest);
}
