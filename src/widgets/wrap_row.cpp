#include "wrap_row.h"

WrapRow::WrapRow(QQuickItem *parent) : QQuickItem(parent) { connect(this, &WrapRow::changed, this, &WrapRow::arrange); }

WrapRow::~WrapRow() {
  for (QQuickItem *item : childItems()) item->disconnect(this);
}

void WrapRow::itemChange(ItemChange change, const ItemChangeData &data) {
  QQuickItem::itemChange(change, data);
  if (change == ItemChildAddedChange) {
    for (const auto signal : {&QQuickItem::implicitWidthChanged, &QQuickItem::implicitHeightChanged})
      connect(data.item, signal, this, &WrapRow::arrange);
    connect(data.item, &QQuickItem::visibleChanged, this, &WrapRow::arrange);
  } else if (change == ItemChildRemovedChange) {
    data.item->disconnect(this);
  } else {
    return;
  }
  arrange();
}

void WrapRow::geometryChange(const QRectF &next, const QRectF &previous) {
  QQuickItem::geometryChange(next, previous);
  if (next.width() != previous.width()) arrange();
}

void WrapRow::componentComplete() {
  QQuickItem::componentComplete();
  arrange();
}

void WrapRow::arrange() {
  m_isOutdated = true;
  if (!isComponentComplete() || std::exchange(m_isArranging, true)) return;
  // Placing the items can change them, and the row's own width. It settles after a turn or two.
  for (int turn = 0; turn < 4 && std::exchange(m_isOutdated, false); ++turn) placeAll();
  m_isArranging = false;
}

void WrapRow::placeAll() {
  QList<QQuickItem *> items;
  qreal natural = -m_spacing;
  for (QQuickItem *item : childItems()) {
    if (!item->isVisible() || item->implicitWidth() <= 0) continue;
    items.append(item);
    natural += item->implicitWidth() + m_spacing;
  }
  setImplicitWidth(qMax(0.0, natural));

  const qreal room = width() > 0 ? width() : natural;
  QList<QQuickItem *> line;
  qreal top = 0, lineWidth = 0, lineHeight = 0;
  for (QQuickItem *item : items) {
    item->setWidth(qMin(item->implicitWidth(), room));
    if (!line.isEmpty() && lineWidth + m_spacing + item->width() > room + 0.5) {
      placeLine(line, lineWidth, top, lineHeight);
      top += lineHeight + m_spacing;
      line.clear();
      lineWidth = lineHeight = 0;
    }
    lineWidth += item->width() + (line.isEmpty() ? 0 : m_spacing);
    lineHeight = qMax(lineHeight, item->height());
    line.append(item);
  }
  placeLine(line, lineWidth, top, lineHeight);
  setImplicitHeight(top + lineHeight);
}

void WrapRow::placeLine(const QList<QQuickItem *> &line, qreal lineWidth, qreal top, qreal height) {
  qreal left = m_toRight ? qMax(0.0, width() - lineWidth) : 0;
  for (QQuickItem *item : line) {
    item->setPosition({left, top + (height - item->height()) / 2});
    left += item->width() + m_spacing;
  }
}
