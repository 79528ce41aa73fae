#pragma once

// Included by record.h: how records are written as JSON and read from it.
//
// Reading starts from a value that holds the defaults: a key that is absent or null leaves its field as it is. A value
// of the wrong type fails the whole read with a FormatError, unless the field says otherwise.

#include <QDateTime>
#include <chrono>
#include <cmath>
#include <optional>

#include "enum_text.h"
#include "ordered.h"

template <class T>
Json toJson(const T &value);

template <class T>
void readJson(const Json &json, T &value);

template <class T>
T fromJson(const Json &json, T defaults = {}) {
  readJson(json, defaults);
  return defaults;
}

namespace record_json {

inline void expect(bool right, const char *what) {
  if (!right) throw FormatError(QLatin1String(what) + QStringLiteral(" is expected"));
}

template <class Key>
QString keyText(const Key &key) {
  if constexpr (std::is_enum_v<Key>)
    return textOf(key);
  else
    return key;
}

template <class Key>
Key keyFromText(const QString &text) {
  if constexpr (std::is_enum_v<Key>)
    return enumFromText<Key>(text);
  else
    return text;
}

// Any JSON number serves; a fraction is dropped.
template <class Int>
Int wholeNumber(const Json &json) {
  expect(json.is_number(), "a number");
  if (json.is_number_float()) {
    const double number = std::trunc(json.get<double>());
    const double limit = std::ldexp(1.0, std::numeric_limits<Int>::digits);
    expect(number >= (std::is_signed_v<Int> ? -limit : 0) && number < limit, "a number in range");
    return Int(number);
  }
  const bool fits =
      json.is_number_unsigned() ? std::in_range<Int>(json.get<quint64>()) : std::in_range<Int>(json.get<qint64>());
  expect(fits, "a number in range");
  return json.get<Int>();
}

template <class FieldOf, class Value>
void readField(const FieldOf &field, const Json &json, Value &value) {
  using Broken = typename FieldOf::Broken;
  if (field.broken == Broken::fails) return readJson(json, value);
  Value read = value;
  try {
    readJson(json, read);
  } catch (const UnknownText &) {
    return;
  } catch (const FormatError &) {
    if (field.broken != Broken::isDefault) throw;
    return;
  }
  value = std::move(read);
}

template <class Value>
QString missing(const char *key) {
  if constexpr (std::is_enum_v<Value>)
    return QStringLiteral("A value must be provided. Supported values: ") + supportedTexts<Value>();
  else
    return QLatin1String(key) + QStringLiteral(" is missing");
}

template <class Record>
void readRecord(const Json &json, Record &record) {
  expect(json.is_object(), "an object");
  forEachField(record, [&](const auto &field, auto &value) {
    const auto found = json.find(field.jsonKey);
    if (found != json.end() && !found->is_null()) return readField(field, *found, value);
    if (field.isRequired) throw FormatError(missing<std::remove_cvref_t<decltype(value)>>(field.jsonKey));
  });
}

}  // namespace record_json

template <class T>
void readJson(const Json &json, T &value) {
  using namespace record_json;
  if constexpr (IsRecord<T>) {
    readRecord(json, value);
  } else if constexpr (std::is_same_v<T, QString>) {
    value = jsonToText(json);
  } else if constexpr (std::is_same_v<T, bool>) {
    expect(json.is_boolean(), "a truth value");
    value = json.get<bool>();
  } else if constexpr (std::is_enum_v<T>) {
    value = enumFromText<T>(jsonToText(json));
  } else if constexpr (std::is_floating_point_v<T>) {
    expect(json.is_number(), "a number");
    value = json.get<T>();
  } else if constexpr (std::is_integral_v<T>) {
    value = wholeNumber<T>(json);
  } else if constexpr (std::is_same_v<T, QDateTime>) {
    value = QDateTime::fromString(jsonToText(json), Qt::ISODateWithMs);
    expect(value.isValid(), "a time");
  } else if constexpr (std::is_same_v<T, std::chrono::microseconds>) {
    value = std::chrono::microseconds(wholeNumber<qint64>(json));
  } else if constexpr (std::is_same_v<T, AnyJson>) {
    value.value = json;
  } else if constexpr (isOptional<T>) {
    if (json.is_null()) return value.reset();
    value = fromJson<typename T::value_type>(json);
  } else if constexpr (isList<T>) {
    expect(json.is_array(), "a list");
    value.clear();
    value.reserve(json.size());
    for (const Json &element : json) value.append(fromJson<typename T::value_type>(element));
  } else if constexpr (isSet<T>) {
    expect(json.is_array(), "a list");
    value = {};
    for (const Json &element : json) value.insert(fromJson<std::remove_cvref_t<decltype(*value.begin())>>(element));
  } else {
    static_assert(isMap<T>, "a record's field is of a kind without a JSON form");
    expect(json.is_object(), "an object");
    using Entry = typename T::Entry;
    value = {};
    for (const auto &[key, entry] : json.items())
      value.insert(keyFromText<typename Entry::first_type>(QString::fromStdString(key)),
                   fromJson<typename Entry::second_type>(entry));
  }
}

template <class T>
Json toJson(const T &value) {
  if constexpr (IsRecord<T>) {
    Json json = Json::object();
    forEachField(value, [&](const auto &field, const auto &member) { json[field.jsonKey] = toJson(member); });
    return json;
  } else if constexpr (std::is_same_v<T, QString>) {
    return textToJson(value);
  } else if constexpr (std::is_enum_v<T>) {
    return textToJson(textOf(value));
  } else if constexpr (std::is_arithmetic_v<T>) {
    return value;
  } else if constexpr (std::is_same_v<T, QDateTime>) {
    return textToJson(value.toString(Qt::ISODateWithMs));
  } else if constexpr (std::is_same_v<T, std::chrono::microseconds>) {
    return value.count();
  } else if constexpr (std::is_same_v<T, AnyJson>) {
    return value.value;
  } else if constexpr (isOptional<T>) {
    return value ? toJson(*value) : Json();
  } else if constexpr (isList<T> || isSet<T>) {
    Json json = Json::array();
    for (const auto &element : value) json.push_back(toJson(element));
    return json;
  } else {
    static_assert(isMap<T>, "a record's field is of a kind without a JSON form");
    Json json = Json::object();
    for (const auto &[key, entry] : value) json[record_json::keyText(key).toStdString()] = toJson(entry);
    return json;
  }
}
