#include <QDirIterator>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>
#include <QResource>
#include <QTest>

#include "color_scheme.h"
#include "records/core_settings.h"

// Ids that stand in the code, also as the branches of a condition: qsTrId(open ? "hide" : "show").
QStringList idsIn(const QString &code) {
  static const QRegularExpression call(R"(\bq[st]TrId(\((?:[^()]++|(?1))*\)))");
  static const QRegularExpression id("(?:^\\(|[?:])\\s*\"([^\"]+)");
  QStringList ids;
  for (auto calls = call.globalMatch(code); calls.hasNext();)
    for (auto found = id.globalMatch(calls.next().captured(1)); found.hasNext();) ids += found.next().captured(1);
  return ids;
}

// Texts that stand in Chinese in the code, with the sign of the yuan, except for names that are the same in every
// language, and words by which the program finds something.
QStringList chineseTextsIn(const QString &code) {
  static const QRegularExpression comment("^ *//.*$", QRegularExpression::MultilineOption);
  static const QRegularExpression text("\"([^\"\n]*[\u4e00-\u9fff][^\"\n]*|¥)\"");
  static const QStringList names{"中文简体", "日本語", "塔希链式代理", "香港",   "弹窗",
                                 "支付宝",   "微信",   "信用卡",       "IP 服务"};
  QStringList texts;
  for (auto found = text.globalMatch(QString(code).remove(comment)); found.hasNext();)
    texts += found.next().captured(1);
  texts.removeIf([](const QString &name) { return names.contains(name); });
  return texts;
}

QJsonObject tableOf(const QString &name) {
  return QJsonDocument::fromJson(QResource(":/Tarsil/L10n/" + name + ".json").uncompressedData()).object();
}

QStringList argumentsOf(const QString &text) {
  static const QRegularExpression argument("%[1-9]");
  QStringList arguments;
  for (auto found = argument.globalMatch(text); found.hasNext();) arguments += found.next().captured();
  arguments.sort();
  return arguments;
}

class MessageIdsTest : public QObject {
  Q_OBJECT

  const QJsonObject m_texts = tableOf("en");

  void hasTextsFor(const QStringList &ids, const QString &place) {
    for (const QString &id : ids)
      QVERIFY2(m_texts.contains(id) || !chineseTextsIn('"' + id + '"').isEmpty(),
               qPrintable(place + ": no text for " + id));
  }

  template <class Check>
  void forEachSourceFile(Check check) {
    // The build has a folder src as well, but no such file in it.
    const QString source = QFINDTESTDATA("../src/l10n/en.json").section(u'/', 0, -3);
    QDirIterator files(source, {"*.qml", "*.h", "*.cpp"}, QDir::Files, QDirIterator::Subdirectories);
    QVERIFY(files.hasNext());
    while (files.hasNext()) {
      QFile file(files.next());
      QVERIFY(file.open(QIODevice::ReadOnly));
      check(QString::fromUtf8(file.readAll()), file.fileName());
    }
  }

 private slots:
  void idsAreFoundInCode() {
    QCOMPARE(
        idsIn("text: qsTrId(isOpen(x) ? \"hide\" : \"show\").arg(\"x\"); qtTrId(\n\"daysAgo\", days(y)); qsTrId(key)"),
        QStringList({"hide", "show", "daysAgo"}));
  }

  void eachIdInTheCodeHasAText() {
    forEachSourceFile([this](const QString &code, const QString &name) { hasTextsFor(idsIn(code), name); });
  }

  void eachChineseTextInTheCodeIsTranslated_data() {
    QTest::addColumn<QString>("language");
    for (const char *language : {"en", "ja", "ru"}) QTest::newRow(language) << language;
  }
  void eachChineseTextInTheCodeIsTranslated() {
    QFETCH(QString, language);
    QStringList texts;
    forEachSourceFile([&](const QString &code, const QString &) { texts += chineseTextsIn(code); });
    texts.removeDuplicates();
    texts.sort();
    const QJsonObject translations = tableOf("failures." + language);
    QCOMPARE(translations.keys(), texts);
    for (const QString &text : texts) QCOMPARE(argumentsOf(translations[text].toString()), argumentsOf(text));
  }

  void eachIdMadeFromAValueHasAText() {
    for (const Mode mode : valuesOf<Mode>()) hasTextsFor({nameOf(mode)}, "mode");
    hasTextsFor({"en", "ja", "ru", "zh_CN"}, "language");
    for (const SchemeVariant scheme : valuesOf<SchemeVariant>()) hasTextsFor({nameOf(scheme) + "Scheme"}, "scheme");
  }
};
QTEST_GUILESS_MAIN(MessageIdsTest)
#include "message_ids_test.moc"
