#include "message_catalog.h"

#include <QJsonDocument>
#include <QLocale>
#include <QResource>

// The plural form of a number in the tables. A table without forms (Chinese, Japanese) holds one text for all numbers.
static QString pluralForm(const QString &language, int count) {
  if (language != "ru") return count == 1 ? "one" : "other";
  const int lastDigit = count % 10;
  const bool teen = count % 100 / 10 == 1;
  if (lastDigit == 1 && !teen) return "one";
  return lastDigit >= 2 && lastDigit <= 4 && !teen ? "few" : "many";
}

// Empty if there is none.
static QJsonObject tableOf(const QString &name) {
  return QJsonDocument::fromJson(QResource(":/Tarsil/L10n/" + name + ".json").uncompressedData()).object();
}

QString languageFor(const QString &setting, const QStringList &systemLanguages) {
  const QStringList languages{"en", "ja", "ru", "zh_CN"};
  if (languages.contains(setting)) return setting;
  for (const QString &tag : systemLanguages) {
    const QString language = tag.section('-', 0, 0);
    if (language == "zh") return "zh_CN";
    if (languages.contains(language)) return language;
  }
  return "en";
}

void MessageCatalog::setLanguage(const QString &setting) {
  const QString language = languageFor(setting, QLocale::system().uiLanguages());
  if (language == std::exchange(m_language, language)) return;
  m_texts = tableOf(language);
  const QJsonObject failures = tableOf("failures." + language);
  for (auto text = failures.begin(); text != failures.end(); ++text) m_texts.insert(text.key(), *text);
  emit languageChanged();
}

QString MessageCatalog::translate(const char *context, const char *id, const char *, int count) const {
  // Of Qt's own texts only those of the program's menu on a Mac are here.
  if (context && qstrcmp(context, "MAC_APPLICATION_MENU") != 0) return {};
  const QString key = QString::fromUtf8(id);
  const QJsonValue text = m_texts[key];
  if (text.isUndefined()) return key;  // or a catalog of another language that is installed too would answer
  return text.isObject() ? text[pluralForm(m_language, count)].toString() : text.toString();
}
