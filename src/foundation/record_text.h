#pragma once

// Included by record.h: the text form of records and of the values in them, as logs and messages show them.

#include <QDateTime>
#include <QUrl>
#include <chrono>
#include <optional>

#include "enum_text.h"
#include "ordered.h"

QString numberText(double value);
QString dateTimeText(const QDateTime &time);
QString durationText(std::chrono::microseconds duration);
QString jsonText(const Json &json);
QString recordText(std::string_view typeName, PlainFields fields, const void *record);

template <class T>
QString toText(const T &value);

template <class Range>
QString elementsText(const Range &range, QChar open, QChar close) {
  QStringList texts;
  for (const auto &element : range) texts.append(toText(element));
  return open + texts.join(QStringLiteral(", ")) + close;
}

template <class T>
QString toText(const T &value) {
  if constexpr (IsRecord<T>) {
    return recordText(typeName<T>(), fieldsOf<T>(), &value);
  } else if constexpr (std::is_same_v<T, QString>) {
    return value;
  } else if constexpr (std::is_same_v<T, bool>) {
    return value ? QStringLiteral("true") : QStringLiteral("false");
  } else if constexpr (std::is_enum_v<T>) {
    return QLatin1String(typeName<T>().data(), typeName<T>().size()) + u'.' + nameOf(value);
  } else if constexpr (std::is_floating_point_v<T>) {
    return numberText(value);
  } else if constexpr (std::is_integral_v<T>) {
    return QString::number(value);
  } else if constexpr (std::is_same_v<T, QDateTime>) {
    return dateTimeText(value);
  } else if constexpr (std::is_same_v<T, std::chrono::microseconds>) {
    return durationText(value);
  } else if constexpr (std::is_same_v<T, QUrl>) {
    return value.toString(QUrl::FullyEncoded);
  } else if constexpr (std::is_same_v<T, AnyJson>) {
    return jsonText(value.value);
  } else if constexpr (isOptional<T>) {
    return value ? toText(*value) : QStringLiteral("null");
  } else if constexpr (isList<T>) {
    return elementsText(value, u'[', u']');
  } else if constexpr (isSet<T>) {
    return elementsText(value, u'{', u'}');
  } else {
    static_assert(isMap<T>, "a record's field is of a kind without a text form");
    QStringList texts;
    for (const auto &[key, entry] : value) texts.append(toText(key) + QStringLiteral(": ") + toText(entry));
    return u'{' + texts.join(QStringLiteral(", ")) + u'}';
  }
}
