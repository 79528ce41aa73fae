#pragma once

// Included by record.h: how records are written as JSON and read from it.
//
// Reading starts from a value that holds the defaults: a key that is absent or null leaves its field as it is. A value
// of the wrong type fails the whole read with a FormatError, unless the field says otherwise.

#include <QDateTime>
#include <QUrl>
#include <chrono>
#include <limits>
#include <optional>

#include "enum_text.h"
#include "ordered.h"

template <class T>
void readJson(const Json &json, T &value);

template <class T>
T fromJson(const Json &json, T defaults = {}) {
  readJson(json, defaults);
  return defaults;
}

namespace record_json {

template <class T>
Json write(const T &value);

Json writeRecord(PlainFields fields, const void *record);
void readRecord(PlainFields fields, const Json &json, void *record);

bool readBool(const Json &json);
double readNumber(const Json &json);
qint64 readWholeNumber(const Json &json, qint64 lowest, qint64 highest);
int readEnum(const Json &json, const EnumTable &table);
QDateTime readDateTime(const Json &json);
QUrl readUrl(const Json &json);

const Json &listOf(const Json &json);    // throws FormatError unless it is a list
const Json &objectOf(const Json &json);  // throws FormatError unless it is an object
void append(Json &list, Json element);
void insert(Json &object, const QString &key, Json value);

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

}  // namespace record_json

template <class T>
void readJson(const Json &json, T &value) {
  using namespace record_json;
  if constexpr (IsRecord<T>) {
    readRecord(fieldsOf<T>(), json, &value);
  } else if constexpr (std::is_same_v<T, QString>) {
    value = jsonToText(json);
  } else if constexpr (std::is_same_v<T, bool>) {
    value = readBool(json);
  } else if constexpr (std::is_enum_v<T>) {
    value = T(readEnum(json, enumStoredTexts<T>()));
  } else if constexpr (std::is_floating_point_v<T>) {
    value = readNumber(json);
  } else if constexpr (std::is_integral_v<T>) {
    static_assert(sizeof(T) < 8 || std::is_signed_v<T>);
    value = T(readWholeNumber(json, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
  } else if constexpr (std::is_same_v<T, QDateTime>) {
    value = readDateTime(json);
  } else if constexpr (std::is_same_v<T, std::chrono::microseconds>) {
    value = std::chrono::microseconds(fromJson<qint64>(json));
  } else if constexpr (std::is_same_v<T, QUrl>) {
    value = readUrl(json);
  } else if constexpr (std::is_same_v<T, AnyJson>) {
    value.value = json;
  } else if constexpr (isOptional<T>) {
    if (json.is_null()) return value.reset();
    value = fromJson<typename T::value_type>(json);
  } else if constexpr (isList<T>) {
    value = T(listOf(json).size());
    auto *element = value.data();
    for (const Json &stored : json) readJson(stored, *element++);
  } else if constexpr (isSet<T>) {
    value = {};
    for (const Json &element : listOf(json))
      value.insert(fromJson<std::remove_cvref_t<decltype(*value.begin())>>(element));
  } else {
    static_assert(isMap<T>, "a record's field is of a kind without a JSON form");
    using Entry = typename T::Entry;
    value = {};
    for (const auto &[key, entry] : objectOf(json).items())
      value.insert(keyFromText<typename Entry::first_type>(QString::fromStdString(key)),
                   fromJson<typename Entry::second_type>(entry));
  }
}

template <class T>
Json record_json::write(const T &value) {
  if constexpr (IsRecord<T>) {
    return writeRecord(fieldsOf<T>(), &value);
  } else if constexpr (std::is_enum_v<T>) {
    return textOf(value);
  } else if constexpr (std::is_same_v<T, QString> || std::is_arithmetic_v<T>) {
    return value;
  } else if constexpr (std::is_same_v<T, QDateTime>) {
    return value.toString(Qt::ISODateWithMs);
  } else if constexpr (std::is_same_v<T, std::chrono::microseconds>) {
    return value.count();
  } else if constexpr (std::is_same_v<T, QUrl>) {
    return value.toString(QUrl::FullyEncoded);
  } else if constexpr (std::is_same_v<T, AnyJson>) {
    return value.value;
  } else if constexpr (isOptional<T>) {
    return value ? write(*value) : Json();
  } else if constexpr (isList<T> || isSet<T>) {
    Json list = Json::array();
    for (const auto &element : value) append(list, write(element));
    return list;
  } else {
    static_assert(isMap<T>, "a record's field is of a kind without a JSON form");
    Json object = Json::object();
    for (const auto &[key, entry] : value) insert(object, keyText(key), write(entry));
    return object;
  }
}

// Json(profile), {{"nodes", QStringList{…}}}: the JSON of whatever a record may hold.
template <class T>
concept HasRecordJson =
    IsRecord<T> || isOptional<T> || isList<T> || isSet<T> || isMap<T> || std::is_same_v<T, QDateTime> ||
    std::is_same_v<T, std::chrono::microseconds> || std::is_same_v<T, QUrl> || std::is_same_v<T, AnyJson>;

template <HasRecordJson T>
struct nlohmann::adl_serializer<T> {
  static void to_json(Json &json, const T &value) { json = record_json::write(value); }
};
