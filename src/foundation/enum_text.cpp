#include "enum_text.h"

EnumTable::EnumTable(const QMetaEnum &meta, std::span<const EnumText> exceptions) {
  for (int i = 0; i < meta.keyCount(); ++i) {
    const char *name = meta.key(i);
    for (const EnumText &exception : exceptions)
      if (exception.value == meta.value(i)) name = exception.text;
    add(meta.value(i), name);
  }
}

EnumTable::EnumTable(std::span<const EnumText> rows, bool anyCase) : m_anyCase(anyCase) {
  for (const EnumText &row : rows) add(row.value, row.text);
}

void EnumTable::add(int value, const char *text) {
  const QString written = QString::fromLatin1(text);
  m_values.insert(written, value);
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
