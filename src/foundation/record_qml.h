#pragma once

// Included by record.h: the plain values that QML reads. A record is a map from field name to value, an enumeration
// its number, an absent value null.

#include <QDateTime>
#include <QVariant>
#include <chrono>
#include <optional>

#include "ordered.h"

QVariant jsonToQml(const Json &json);
QVariantMap recordToQml(PlainFields fields, const void *record);

template <class T>
QVariant toQml(const T &value) {
  if constexpr (IsRecord<T>) {
    return recordToQml(fieldsOf<T>(), &value);
  } else if constexpr (std::is_enum_v<T>) {
    return int(value);
  } else if constexpr (std::is_same_v<T, std::chrono::microseconds>) {
    return double(value.count()) / 1000;
  } else if constexpr (std::is_same_v<T, AnyJson>) {
    return jsonToQml(value.value);
  } else if constexpr (isOptional<T>) {
    return value ? toQml(*value) : QVariant::fromValue(nullptr);
  } else if constexpr (isList<T> || isSet<T>) {
    QVariantList list;
    list.reserve(value.size());
    for (const auto &element : value) list.append(toQml(element));
    return list;
  } else if constexpr (isMap<T>) {
    QVariantMap map;
    for (const auto &[key, entry] : value) map.insert(record_json::keyText(key), toQml(entry));
    return map;
  } else {
    return QVariant::fromValue(value);
  }
}
