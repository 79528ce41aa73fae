#pragma once

// Included by record.h: hashes that agree for equal values, so that records can be keys.

#include <QDateTime>
#include <QHash>
#include <chrono>

size_t hashRecord(PlainFields fields, const void *record, size_t seed);

template <class T>
size_t hashOf(const T &value, size_t seed = 0) {
  if constexpr (IsRecord<T>) {
    return hashRecord(fieldsOf<T>(), &value, seed);
  } else if constexpr (std::is_enum_v<T>) {
    return qHash(int(value), seed);
  } else if constexpr (std::is_same_v<T, std::chrono::microseconds>) {
    return qHash(qint64(value.count()), seed);
  } else if constexpr (isOptional<T>) {
    return value ? hashOf(*value, seed + 1) : seed;
  } else if constexpr (isList<T>) {
    for (const auto &element : value) seed = 31 * seed + hashOf(element, seed);
    return seed;
  } else if constexpr (isSet<T>) {
    size_t sum = seed;
    for (const auto &element : value) sum += hashOf(element, seed);
    return sum;
  } else if constexpr (isMap<T>) {
    size_t sum = seed;
    for (const auto &[key, entry] : value) sum += hashOf(entry, hashOf(key, seed));
    return sum;
  } else {
    return qHash(value, seed);
  }
}

template <IsRecord Record>
size_t qHash(const Record &record, size_t seed = 0) {
  return hashOf(record, seed);
}
