#pragma once

#include <QHash>
#include <QList>
#include <QMetaEnum>
#include <array>
#include <span>
#include <type_traits>

#include "json.h"

struct EnumText {
  int value;
  const char *text;
  template <class Enum>
  constexpr EnumText(Enum value, const char *text) : value(int(value)), text(text) {}
};

// Names of the values where an enumerator can't bear its own name (a keyword, a macro of some system). Specialised
// beside the enumeration.
template <class Enum>
inline constexpr std::array<EnumText, 0> valueNames{};

// Texts in which values are stored and sent, where these aren't the names. The first text of a value is written, all
// are read.
template <class Enum>
inline constexpr std::array<EnumText, 0> storedTexts{};

// Whether upper and lower case are the same when a stored text is read. The table must then be in lower case.
template <class Enum>
inline constexpr bool readsAnyCase = false;

// The texts of one enumeration. Values are numbers here, so that this is compiled once for all enumerations.
class EnumTable {
 public:
  EnumTable(const QMetaEnum &meta, std::span<const EnumText> exceptions);
  EnumTable(std::span<const EnumText> rows, bool anyCase);

  QString text(int value) const { return m_texts.value(value); }
  int value(const QString &text) const;  // throws UnknownText
  QString allTexts() const { return m_written.join(QStringLiteral(", ")); }

 private:
  void add(int value, const char *text);

  QStringList m_written;  // one for each value
  QHash<QString, int> m_values;
  QHash<int, QString> m_texts;
  bool m_anyCase = false;
};

template <class Enum>
const EnumTable &enumNames() {
  static const EnumTable table(QMetaEnum::fromType<Enum>(), valueNames<Enum>);
  return table;
}

template <class Enum>
const EnumTable &enumStoredTexts() {
  if constexpr (storedTexts<Enum>.size() == 0) {
    return enumNames<Enum>();
  } else {
    static const EnumTable table(storedTexts<Enum>, readsAnyCase<Enum>);
    return table;
  }
}

// The value's own name: nameOf(Mode::global) is "global".
template <class Enum>
QString nameOf(Enum value) {
  return enumNames<Enum>().text(int(value));
}

// The text in which the value is stored and sent: textOf(DnsMode::fakeIp) is "fake-ip".
template <class Enum>
QString textOf(Enum value) {
  return enumStoredTexts<Enum>().text(int(value));
}

template <class Enum>
Enum enumFromText(const QString &text) {
  return Enum(enumStoredTexts<Enum>().value(text));
}

template <class Enum>
QList<Enum> valuesOf() {
  QList<Enum> values;
  const auto meta = QMetaEnum::fromType<Enum>();
  for (int i = 0; i < meta.keyCount(); ++i) values.append(Enum(meta.value(i)));
  return values;
}
