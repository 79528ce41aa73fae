/*
 * Builds the lookup tables between an enumeration's numbers and texts, either from enumerator
 * names with a few replaced or from a full list of rows, and throws for text it doesn't know.
 */
#include "enum_text.h"

#include "json.h"

EnumTable::EnumTable(std::span<const std::string_view> names, std::span<const EnumText> exceptions) {
  for (int value = 0; value < int(names.size()); ++value) {
    QLatin1String name(names[value].data(), names[value].size());
    for (const EnumText &exception : exceptions)
      if (exception.value == value) name = QLatin1String(exception.text);
    add(value, name);
  }
}

EnumTable::EnumTable(std::span<const EnumText> rows, bool anyCase) : m_anyCase(anyCase) {
  for (const EnumText &row : rows) add(row.value, QLatin1String(row.text));
}

void EnumTable::add(int value, QLatin1String text) {
  const QString written = text;
  m_values.insert(written, value);
  // Later texts of a value are readable but not written: "geo-ip" is read as GEOIP, which is
  // written as "geoip".
  if (m_texts.contains(value)) return;
  m_texts.insert(value, written);
  m_written.append(written);
}

int EnumTable::value(const QString &text) const {
  const auto found = m_values.constFind(m_anyCase ? text.toLower() : text);
  if (found == m_values.cend())
    throw UnknownText(QStringLiteral("`%1` is not one of the supported values: %2").arg(text, allTexts()));
  return *found;
}
