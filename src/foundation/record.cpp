#include "record.h"

#include <cmath>

static const void *valueIn(const void *record, const PlainField &field) {
  return static_cast<const char *>(record) + field.offset;
}

size_t hashRecord(PlainFields fields, const void *record, size_t seed) {
  for (const PlainField &field : fields) seed = 31 * seed + field.type->hash(valueIn(record, field), seed);
  return seed;
}

QString recordText(std::string_view typeName, PlainFields fields, const void *record) {
  QStringList texts;
  for (const PlainField &field : fields)
    texts.append(QLatin1String(field.name) + QStringLiteral(": ") +
                 (field.isSecret ? QStringLiteral("***") : field.type->text(valueIn(record, field))));
  return QString::fromLatin1(typeName.data(), typeName.size()) + u'(' + texts.join(QStringLiteral(", ")) + u')';
}

QVariantMap recordToQml(PlainFields fields, const void *record) {
  QVariantMap map;
  for (const PlainField &field : fields) {
    const QVariant value = field.type->qml(valueIn(record, field));
    map.insert(QLatin1String(field.name), field.isId && !value.isNull() ? QVariant(value.toString()) : value);
  }
  return map;
}

namespace record_json {

static void expect(bool right, const char *what) {
  if (!right) throw FormatError(QLatin1String(what) + QStringLiteral(" is expected"));
}

Json writeRecord(PlainFields fields, const void *record) {
  Json json = Json::object();
  for (const PlainField &field : fields) {
    if (!field.isWritten) continue;
    Json value = field.type->json(valueIn(record, field));
    if (!value.is_null() || field.isNoneWritten) json[field.jsonKey] = std::move(value);
  }
  return json;
}

static const Json &storedValue(const Json &record, const PlainField &field) {
  static const Json absent;
  auto found = record.find(field.jsonKey);
  if (found == record.end() && field.otherJsonKey) found = record.find(field.otherJsonKey);
  return found == record.end() ? absent : *found;
}

void readRecord(PlainFields fields, const Json &json, void *record) {
  using Broken = FieldTraits::Broken;
  expect(json.is_object(), "an object");
  for (const PlainField &field : fields) {
    const Json &stored = storedValue(json, field);
    if (stored.is_null() && !field.absentIsNull) continue;
    try {
      field.type->read(stored, static_cast<char *>(record) + field.offset);
    } catch (FormatError &error) {
      const bool unknownText = dynamic_cast<UnknownText *>(&error);
      if (field.broken == Broken::isDefault || (field.broken == Broken::unknownTextIsDefault && unknownText)) continue;
      error.addOuterKey(field.jsonKey);
      throw;
    }
  }
}

bool readBool(const Json &json) {
  expect(json.is_boolean(), "a truth value");
  return json.get<bool>();
}

double readNumber(const Json &json) {
  expect(json.is_number(), "a number");
  return json.get<double>();
}

// Any JSON number serves; a fraction is dropped.
qint64 readWholeNumber(const Json &json, qint64 lowest, qint64 highest) {
  expect(json.is_number(), "a number");
  if (json.is_number_float()) {
    const double number = std::trunc(json.get<double>());
    expect(number >= double(lowest) && number <= double(highest) && number < 0x1p63, "a number in range");
    return qint64(number);
  }
  expect(!json.is_number_unsigned() || json.get<quint64>() <= quint64(highest), "a number in range");
  const auto number = json.get<qint64>();
  expect(number >= lowest && number <= highest, "a number in range");
  return number;
}

int readEnum(const Json &json, const EnumTable &table) {
  if (json.is_null())
    throw FormatError(QStringLiteral("A value must be provided. Supported values: ") + table.allTexts());
  return table.value(jsonToText(json));
}

// A time with an offset is kept as the same moment in UTC.
QDateTime readDateTime(const Json &json) {
  const auto time = QDateTime::fromString(jsonToText(json), Qt::ISODateWithMs);
  expect(time.isValid(), "a time");
  return time.timeSpec() == Qt::OffsetFromUTC ? time.toUTC() : time;
}

QUrl readUrl(const Json &json) {
  const QString text = jsonToText(json);
  const QUrl url(text);
  expect(text.isEmpty() || url.isValid(), "an address");
  return url;
}

const Json &listOf(const Json &json) {
  expect(json.is_array(), "a list");
  return json;
}

const Json &objectOf(const Json &json) {
  expect(json.is_object(), "an object");
  return json;
}

void append(Json &list, Json element) { list.push_back(std::move(element)); }

void insert(Json &object, const QString &key, Json value) { object[key.toStdString()] = std::move(value); }

}  // namespace record_json
