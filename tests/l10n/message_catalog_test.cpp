#include "message_catalog.h"

#include <QCoreApplication>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QTest>

class MessageCatalogTest : public QObject {
  Q_OBJECT
 private slots:
  void picksTheLanguage_data() {
    QTest::addColumn<QString>("setting");
    QTest::addColumn<QStringList>("systemLanguages");
    QTest::addColumn<QString>("language");
    QTest::newRow("setting") << "ru" << QStringList{"ja-JP"} << "ru";
    QTest::newRow("unknown setting") << "fr" << QStringList{"ja-JP"} << "ja";
    QTest::newRow("French system") << "" << QStringList{"fr-FR", "fr"} << "en";
    QTest::newRow("French, then Russian") << "" << QStringList{"fr-FR", "fr", "ru-RU", "en-US"} << "ru";
    QTest::newRow("Traditional Chinese") << "" << QStringList{"zh-Hant-TW", "en-US"} << "zh_CN";
    QTest::newRow("no language at all") << "" << QStringList{"C"} << "en";
  }
  void picksTheLanguage() {
    QFETCH(QString, setting);
    QFETCH(QStringList, systemLanguages);
    QTEST(languageFor(setting, systemLanguages), "language");
  }

  void aNewLanguageShowsAtOnce() {
    MessageCatalog catalog("en");
    QVERIFY(QCoreApplication::installTranslator(&catalog));
    QQmlEngine engine;
    connect(&catalog, &MessageCatalog::languageChanged, &engine, &QQmlEngine::retranslate);
    QQmlComponent component(&engine);
    component.setData(R"(import QtQuick; Text { text: label(); function label() { return qsTrId("retry") } })", {});
    const std::unique_ptr<QObject> label(component.create());
    QVERIFY2(label, qPrintable(component.errorString()));
    QCOMPARE(label->property("text"), "Retry");

    catalog.setLanguage("zh_CN");

    QCOMPARE(label->property("text"), "重试");
  }

  void tellsHowLongAgo_data() {
    QTest::addColumn<QString>("language");
    QTest::addColumn<int>("years");
    QTest::addColumn<QString>("text");
    const auto row = [](const char *language, int years, const char *text) {
      QTest::newRow(text) << language << years << text;
    };
    row("en", 1, "1 year ago");
    row("en", 21, "21 years ago");
    row("ja", 1, "1年前");
    row("zh_CN", 1, "1 年前");
    row("ru", 1, "1 год назад");
    row("ru", 2, "2 года назад");
    row("ru", 5, "5 лет назад");
    row("ru", 11, "11 лет назад");
    row("ru", 21, "21 год назад");
    row("ru", 111, "111 лет назад");
  }
  void tellsHowLongAgo() {
    QFETCH(QString, language);
    QFETCH(int, years);
    MessageCatalog catalog(language);
    QCoreApplication::installTranslator(&catalog);
    QTEST(qtTrId("yearsAgo", years), "text");
  }

  void aChineseTextIsItsOwnId() {
    MessageCatalog ofTheComputer("en"), catalog("zh_CN");
    QCoreApplication::installTranslator(&ofTheComputer);
    QCoreApplication::installTranslator(&catalog);
    QCOMPARE(qtTrId("复制详情"), "复制详情");
    catalog.setLanguage("ru");
    QCOMPARE(qtTrId("复制详情"), "Скопировать сведения");
    QCOMPARE(qtTrId("启动阶段“%1”失败：%2").arg("a", "b"), "Не удалось выполнить этап запуска «a»: b");
  }

  void whatItLacksComesBackAsItIs() {
    MessageCatalog catalog("ru");
    QCoreApplication::installTranslator(&catalog);
    const char *unknown = "a name from outside";
    QCOMPARE(qtTrId(unknown), unknown);
    QCOMPARE(QCoreApplication::translate("QDialogButtonBox", "retry"), "retry");
  }

  void aMacsOwnMenuSpeaksTheLanguageToo() {
    MessageCatalog catalog("ru");
    QCoreApplication::installTranslator(&catalog);
    QCOMPARE(QCoreApplication::translate("MAC_APPLICATION_MENU", "Quit %1"), "Завершить %1");
  }
};
QTEST_MAIN(MessageCatalogTest)
#include "message_catalog_test.moc"
