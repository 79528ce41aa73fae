#include <QDirIterator>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>
#include <QResource>
#include <QTest>

#include "records/settings.h"

// Ids that stand in the code, also as the branches of a condition: qsTrId(open ? "hide" : "show").
QStringList idsIn(const QString &code) {
  static const QRegularExpression call(R"(\bq[st]TrId(\((?:[^()]++|(?1))*\)))");
  static const QRegularExpression id("(?:^\\(|[?:])\\s*\"(\\w+)\"");
  QStringList ids;
  for (auto calls = call.globalMatch(code); calls.hasNext();)
    for (auto found = id.globalMatch(calls.next().captured(1)); found.hasNext();) ids += found.next().captured(1);
  return ids;
}

class MessageIdsTest : public QObject {
  Q_OBJECT

  const QJsonObject m_texts = QJsonDocument::fromJson(QResource(":/Tarsil/L10n/en.json").uncompressedData()).object();

  void hasTextsFor(const QStringList &ids, const QString &place) {
    for (const QString &id : ids) QVERIFY2(m_texts.contains(id), qPrintable(place + ": no text for " + id));
  }

 private slots:
  void idsAreFoundInCode() {
    QCOMPARE(
        idsIn("text: qsTrId(isOpen(x) ? \"hide\" : \"show\").arg(\"x\"); qtTrId(\n\"daysAgo\", days(y)); qsTrId(key)"),
        QStringList({"hide", "show", "daysAgo"}));
  }

  void eachIdInTheCodeHasAText() {
    // The build has a folder src as well, but no such file in it.
    const QString source = QFINDTESTDATA("../src/l10n/en.json").section(u'/', 0, -3);
    QDirIterator files(source, {"*.qml", "*.h", "*.cpp"}, QDir::Files, QDirIterator::Subdirectories);
    QVERIFY(files.hasNext());
    while (files.hasNext()) {
      QFile file(files.next());
      QVERIFY(file.open(QIODevice::ReadOnly));
      hasTextsFor(idsIn(QString::fromUtf8(file.readAll())), file.fileName());
    }
  }

  // In the code they stand in Chinese.
  void eachFailureHasATextInAllLanguages() {
    static const QRegularExpression chinese("qtTrId\\(\"([^\"]*[\u4e00-\u9fff][^\"]*)\"\\)");
    QStringList ids;
    QDirIterator files(QFINDTESTDATA("../src/l10n/en.json").section(u'/', 0, -3), {"*.cpp"}, QDir::Files,
                       QDirIterator::Subdirectories);
    while (files.hasNext()) {
      QFile file(files.next());
      QVERIFY(file.open(QIODevice::ReadOnly));
      for (auto found = chinese.globalMatch(QString::fromUtf8(file.readAll())); found.hasNext();)
        ids += found.next().captured(1);
    }
    ids.removeDuplicates();
    ids.sort();
    for (const char *language : {"en", "ja", "ru"}) {
      const QResource table(QStringLiteral(":/Tarsil/L10n/failures.%1.json").arg(language));
      QCOMPARE(QJsonDocument::fromJson(table.uncompressedData()).object().keys(), ids);
    }
  }

  void eachIdMadeFromAValueHasAText() {
    for (const Mode mode : valuesOf<Mode>()) hasTextsFor({nameOf(mode)}, "mode");
    hasTextsFor({"en", "ja", "ru", "zh_CN"}, "language");
    for (const SchemeVariant scheme : valuesOf<SchemeVariant>()) hasTextsFor({nameOf(scheme) + "Scheme"}, "scheme");
  }
};
QTEST_GUILESS_MAIN(MessageIdsTest)
#include "message_ids_test.moc"
