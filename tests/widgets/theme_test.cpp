#include "theme_colors.h"

#include <QDirIterator>
#include <QGlyphRun>
#include <QRegularExpression>
#include <QTextLayout>

#include "test_window.h"

class ThemeTest : public QObject {
  Q_OBJECT

  // Whether the icon font shows the name as one picture and not as letters.
  static bool isIcon(const QString &name, const QFont &font) {
    QTextLayout layout(name, font);
    layout.beginLayout();
    layout.createLine();
    layout.endLayout();
    QList<quint32> glyphs;
    for (const QGlyphRun &run : layout.glyphRuns()) glyphs += run.glyphIndexes();
    return glyphs.size() == 1;
  }

  // "refresh" of `icon.name: "refresh"`, and both of `icon: wide ? "expand_more" : "chevron_right"`.
  static QStringList iconsIn(const QString &line) {
    static const QRegularExpression icon(R"((?:icon|\bicon\.name|Icon \{ name|Icon\w*)\b\s*[:=](.*))",
                                         QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression text("\"([a-z0-9_]+)\"");
    QStringList names;
    for (auto found = text.globalMatch(icon.match(line).captured(1)); found.hasNext();)
      names.append(found.next().captured(1));
    return names;
  }

 private slots:
  void aChangeFadesOverOnceTheWindowIsUp() {
    QQmlEngine engine;
    engine.addImportPath("qrc:/");
    ThemeColors &theme = ThemeColors::of(engine);
    theme.setDark(true);
    const QColor dark = theme.page();
    theme.setDark(false);
    const QColor light = theme.page();
    QCOMPARE(light, QColor("#eef3f9"));

    QCoreApplication::processEvents();
    theme.setDark(true);
    QCOMPARE(theme.page(), light);
    QTRY_VERIFY(theme.page() != light);
    QVERIFY(theme.page() != dark);
    QTRY_COMPARE(theme.page(), dark);
  }

  void aColorThatFadesByItselfKeepsUpWithTheTheme() {
    QQmlEngine engine;
    engine.addImportPath("qrc:/");
    ThemeColors &theme = ThemeColors::of(engine);
    QQmlComponent component(&engine);
    component.setData("import QtQuick\nimport Tarsil.Widgets\nRectangle { color: Theme.page; ColorFade on color {} }",
                      QUrl());
    const std::unique_ptr<QObject> row(component.create());
    QVERIFY2(row, qPrintable(component.errorString()));
    QCoreApplication::processEvents();
    const QColor light = theme.page();
    theme.setDark(true);
    QTRY_VERIFY(theme.page() != light);
    QCOMPARE(row->property("color").value<QColor>(), theme.page());
  }

  void pureBlackIsBlack() {
    ThemeColors theme;
    theme.setPureBlack(true);
    QCOMPARE(theme.panel(), QColor(Qt::white));
    theme.setDark(true);
    QCOMPARE(theme.panel(), QColor(Qt::black));
    QCOMPARE(theme.overlay(), QColor(Qt::black));
    QCOMPARE(theme.page(), QColor(Qt::black));
    for (const QColor &raised : {theme.tile(), theme.overlayTile(), theme.surfaceContainer()})
      QVERIFY(raised.lightnessF() > 0.05);
  }

  void textGrowsWithinLimits_data() {
    QTest::addColumn<double>("scale");
    QTest::addColumn<int>("pixels");
    QTest::newRow("as it is") << 1.0 << 15;
    QTest::newRow("larger") << 1.2 << 18;
    QTest::newRow("too large") << 2.0 << 21;
    QTest::newRow("too small") << 0.5 << 12;
  }
  void textGrowsWithinLimits() {
    QFETCH(double, scale);
    QQmlEngine engine;
    engine.addImportPath("qrc:/");
    ThemeColors &theme = ThemeColors::of(engine);
    theme.setProperty("textScale", scale);
    QTEST(theme.property("rowTitle").value<QFont>().pixelSize(), "pixels");
  }

  // Its fallbacks name the font for Chinese or Japanese.
  void textTakesTheFallbacksOfTheApplicationsFont() {
    QQmlEngine engine;
    engine.addImportPath("qrc:/");
    ThemeColors &theme = ThemeColors::of(engine);
    for (const QStringList &families : {QStringList{"Inter", "Noto Sans CJK SC"}, {"Inter", "Noto Sans CJK JP"}}) {
      QFont font;
      font.setFamilies(families);
      QGuiApplication::setFont(font);
      theme.setProperty("applicationFont", font);
      QCOMPARE(theme.property("rowTitle").value<QFont>().families(), families);
    }
  }

  void allIconsExist() {
    QQmlEngine engine;
    engine.addImportPath("qrc:/");
    QFont font(ThemeColors::of(engine).property("iconFont").toString());
    font.setPixelSize(24);
    QVERIFY(!isIcon("no_such_icon", font));

    int used = 0;
    QStringList missing;
    // The build has a folder src as well, but no such file in it.
    const QString source = QFINDTESTDATA("../src/widgets/Theme.qml").section(u'/', 0, -3);
    QDirIterator files(source, {"*.qml"}, QDir::Files, QDirIterator::Subdirectories);
    while (files.hasNext()) {
      QFile file(files.next());
      QVERIFY(file.open(QFile::ReadOnly));
      while (!file.atEnd())
        for (const QString &name : iconsIn(QString::fromUtf8(file.readLine()))) {
          ++used;
          if (!isIcon(name, font)) missing.append(name + " in " + file.fileName());
        }
    }
    QVERIFY(used > 10);
    QVERIFY2(missing.isEmpty(), qPrintable(missing.join(u'\n')));
  }
};
QTEST_MAIN(ThemeTest)
#include "theme_test.moc"
