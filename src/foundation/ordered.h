#pragma once

#include <QHash>
#include <QList>
#include <algorithm>
#include <utility>

// A map that keeps its entries in the order of their coming; for equality and hash that order plays no part.
template <class Key, class Value>
class OrderedMap {
 public:
  using Entry = std::pair<Key, Value>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> entries) {
    for (const Entry &entry : entries) insert(entry.first, entry.second);
  }

  // A key that is there already keeps its place.
  void insert(const Key &key, Value value) {
    const auto place = m_places.constFind(key);
    if (place != m_places.cend()) {
      m_entries[*place].second = std::move(value);
      return;
    }
    m_places.insert(key, m_entries.size());
    m_entries.append({key, std::move(value)});
  }
  bool remove(const Key &key) {
    const qsizetype place = m_places.value(key, -1);
    if (place < 0) return false;
    m_entries.removeAt(place);
    m_places.remove(key);
    for (qsizetype &later : m_places) later -= later > place;
    return true;
  }
  const Value *find(const Key &key) const {
    const auto place = m_places.constFind(key);
    return place == m_places.cend() ? nullptr : &m_entries[*place].second;
  }
  Value value(const Key &key, const Value &fallback = {}) const {
    const Value *found = find(key);
    return found ? *found : fallback;
  }
  bool contains(const Key &key) const { return m_places.contains(key); }

  bool isEmpty() const { return m_entries.isEmpty(); }
  qsizetype size() const { return m_entries.size(); }
  auto begin() const { return m_entries.cbegin(); }
  auto end() const { return m_entries.cend(); }

  bool operator==(const OrderedMap &other) const {
    return size() == other.size() && std::all_of(begin(), end(), [&](const Entry &entry) {
             const Value *theirs = other.find(entry.first);
             return theirs && *theirs == entry.second;
           });
  }

 private:
  QList<Entry> m_entries;
  QHash<Key, qsizetype> m_places;
};

// A set that keeps its elements in the order of their coming; for equality and hash that order plays no part.
template <class Element>
class OrderedSet {
 public:
  OrderedSet() = default;
  OrderedSet(std::initializer_list<Element> elements) {
    for (const Element &element : elements) insert(element);
  }

  void insert(const Element &element) {
    if (!contains(element)) m_elements.append(element);
  }
  bool remove(const Element &element) { return m_elements.removeOne(element); }
  bool contains(const Element &element) const { return m_elements.contains(element); }

  bool isEmpty() const { return m_elements.isEmpty(); }
  qsizetype size() const { return m_elements.size(); }
  auto begin() const { return m_elements.cbegin(); }
  auto end() const { return m_elements.cend(); }

  bool operator==(const OrderedSet &other) const {
    return size() == other.size() && std::is_permutation(begin(), end(), other.begin());
  }

 private:
  QList<Element> m_elements;
};
