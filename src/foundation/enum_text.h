#pragma once

#include <QHash>
#include <QList>
#include <QString>
#include <array>
#include <span>
#include <string_view>
#include <type_traits>
#include <utility>

// How the values of an enumeration are named, stored, sent and logged: by the enumerator's own name, unless a table
// beside the enumeration gives it another text. So enumerators are part of files on people's disks.
//
// An enumeration is a plain `enum class` whose values count from 0; nothing else is needed for it.

namespace enum_text {

// The enumerator's name, empty for a number that is none.
template <auto value>
constexpr std::string_view nameOfEnumerator() {
  std::string_view text = __PRETTY_FUNCTION__;
  text = text.substr(text.find("value = ") + 8);
  text = text.substr(0, text.find_first_of(";]"));
  return text.starts_with('(') ? std::string_view() : text.substr(text.rfind(':') + 1);
}

template <class Enum, int value = 0>
constexpr int count() {
  if constexpr (nameOfEnumerator<Enum(value)>().empty())
    return value;
  else
    return count<Enum, value + 1>();
}

template <class Enum, int... value>
constexpr std::array<std::string_view, sizeof...(value)> namesOf(std::integer_sequence<int, value...>) {
  return {nameOfEnumerator<Enum(value)>()...};
}

template <class Enum>
inline constexpr auto names = namesOf<Enum>(std::make_integer_sequence<int, count<Enum>()>());

}  // namespace enum_text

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
  EnumTable(std::span<const std::string_view> names, std::span<const EnumText> exceptions);
  EnumTable(std::span<const EnumText> rows, bool anyCase);

  QString text(int value) const { return m_texts.value(value); }
  int value(const QString &text) const;  // throws UnknownText
  QString allTexts() const { return m_written.join(QStringLiteral(", ")); }

 private:
  void add(int value, QLatin1String text);

  QStringList m_written;  // one for each value
  QHash<QString, int> m_values;
  QHash<int, QString> m_texts;
  bool m_anyCase = false;
};

template <class Enum>
const EnumTable &enumNames() {
  static const EnumTable table(enum_text::names<Enum>, valueNames<Enum>);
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
  for (int value = 0; value < enum_text::count<Enum>(); ++value) values.append(Enum(value));
  return values;
}
