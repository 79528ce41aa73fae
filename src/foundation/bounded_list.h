#pragma once

#include <QList>
#include <memory>

// A list that keeps the newest items and drops the oldest; a capacity of 0 means no limit.
//
// It is copied at each change of a provider, however long it is. So copies share one store, in which each has a part.
// It equals only itself and its copies, so that watchers learn of each new item without comparing a thousand others.
template <class Item>
class BoundedList {
 public:
  explicit BoundedList(qsizetype capacity = 0, QList<Item> items = {})
      : m_capacity(capacity), m_store(std::make_shared<QList<Item>>(std::move(items))), m_end(m_store->size()) {}

  void add(Item item) {
    const bool isLatest = m_end == m_store->size();
    const bool isHalfGone = m_capacity > 0 && m_end >= 2 * m_capacity;
    if (!isLatest || isHalfGone) *this = BoundedList(m_capacity, items());
    m_store->append(std::move(item));
    ++m_end;
  }

  qsizetype capacity() const { return m_capacity; }
  QList<Item> items() const {
    const qsizetype begin = m_capacity > 0 ? std::max<qsizetype>(0, m_end - m_capacity) : 0;
    return m_store->mid(begin, m_end - begin);
  }

  bool operator==(const BoundedList &other) const { return m_store == other.m_store && m_end == other.m_end; }

 private:
  qsizetype m_capacity;
  std::shared_ptr<QList<Item>> m_store;
  qsizetype m_end;
};
