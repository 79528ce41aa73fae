#pragma once

#include <QList>

// A list that keeps the newest items and drops the oldest; a capacity of 0 means no limit.
//
// It equals only itself and its copies, so that watchers learn of each new item without comparing a thousand others.
template <class Item>
class BoundedList {
 public:
  explicit BoundedList(qsizetype capacity = 0, QList<Item> items = {})
      : m_capacity(capacity), m_items(std::move(items)) {
    trim();
  }

  void add(Item item) {
    m_items.append(std::move(item));
    trim();
  }

  qsizetype capacity() const { return m_capacity; }
  const QList<Item> &items() const { return m_items; }

  bool operator==(const BoundedList &other) const { return m_items.isSharedWith(other.m_items); }

 private:
  void trim() {
    if (m_capacity > 0 && m_items.size() > m_capacity) m_items.remove(0, m_items.size() - m_capacity);
  }

  qsizetype m_capacity;
  QList<Item> m_items;
};
