#pragma once

#include <QHash>
#include <QList>
#include <QMetaEnum>
#include <array>
#include <type_traits>

#include "json.h"

template <class Enum>
struct EnumText {
  Enum value;
  const char *text;
};

// Names of the values where an enumerator can't bear its own name (a keyword, a macro of some system). Specialised
// beside the enumeration.
template <class Enum>
inline constexpr std::array<EnumText<Enum>, 0> valueNames{};

// Texts in which values are stored and sent, where these aren't the names. The first text of a value is written, all
// are read.
template <class Enum>
inline constexpr std::array<EnumText<Enum>, 0> storedTexts{};

namespace enum_text {

template <class Enum>
struct Table {
  QList<std::pair<Enum, QString>> rows;
  QHash<QString, Enum> values;
  QHash<Enum, QString> texts;

  void add(Enum value, const QString &text) {
    rows.append({value, text});
    values.insert(text, value);
    if (!texts.contains(value)) texts.insert(value, text);
  }
};

template <class Enum>
const Table<Enum> &names() {
  static const Table<Enum> table = [] {
    Table<Enum> result;
    for (const auto &row : valueNames<Enum>) result.add(row.value, QString::fromLatin1(row.text));
    const auto meta = QMetaEnum::fromType<Enum>();
    for (int i = 0; result.rows.size() < meta.keyCount() && i < meta.keyCount(); ++i)
      if (const auto value = Enum(meta.value(i)); !result.texts.contains(value))
        result.add(value, QString::fromLatin1(meta.key(i)));
    return result;
  }();
  return table;
}

template <class Enum>
const Table<Enum> &stored() {
  if constexpr (storedTexts<Enum>.size() == 0) {
    return names<Enum>();
  } else {
    static const Table<Enum> table = [] {
      Table<Enum> result;
      for (const auto &row : storedTexts<Enum>) result.add(row.value, QString::fromLatin1(row.text));
      return result;
    }();
    return table;
  }
}

}  // namespace enum_text

// The value's own name: nameOf(Mode::global) is "global".
template <class Enum>
QString nameOf(Enum value) {
  return enum_text::names<Enum>().texts.value(value);
}

// The text in which the value is stored and sent: textOf(DnsMode::fakeIp) is "fake-ip".
template <class Enum>
QString textOf(Enum value) {
  return enum_text::stored<Enum>().texts.value(value);
}

// All stored texts in the order of the values, as messages list them.
template <class Enum>
QString supportedTexts() {
  QStringList texts;
  for (const auto &row : enum_text::stored<Enum>().rows) texts.append(row.second);
  return texts.join(QStringLiteral(", "));
}

template <class Enum>
Enum enumFromText(const QString &text) {
  const auto &values = enum_text::stored<Enum>().values;
  const auto found = values.constFind(text);
  if (found == values.cend())
    throw UnknownText(QStringLiteral("`%1` is not one of the supported values: %2").arg(text, supportedTexts<Enum>()));
  return *found;
}

template <class Enum>
QList<Enum> valuesOf() {
  QList<Enum> values;
  const auto meta = QMetaEnum::fromType<Enum>();
  for (int i = 0; i < meta.keyCount(); ++i) values.append(Enum(meta.value(i)));
  return values;
}
