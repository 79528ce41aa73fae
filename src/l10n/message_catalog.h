#pragma once

#include <QJsonObject>
#include <QTranslator>

// All texts that a user reads. Once installed in the application it answers qsTrId("retry") in QML and qtTrId("retry")
// in C++ from the table of one language. An id without a text comes back as itself.
//
// Why something failed stands in the code in Chinese, as its own id: qtTrId("API 配置文件解密失败"). The other
// languages have it in a second table, "failures.en.json".
class MessageCatalog : public QTranslator {
  Q_OBJECT

 public:
  // The setting names a language, or is empty for the system's.
  explicit MessageCatalog(const QString &setting = {}) { setLanguage(setting); }
  void setLanguage(const QString &setting);
  QString language() const { return m_language; }

  QString translate(const char *context, const char *id, const char *, int count) const override;
  bool isEmpty() const override { return false; }  // an empty translator would be installed without telling anybody

 signals:
  void languageChanged();

 private:
  QString m_language;
  QJsonObject m_texts;
};

// The language whose table is shown: the one that the setting names, else the first of the system's that has a table,
// else English.
QString languageFor(const QString &setting, const QStringList &systemLanguages);
