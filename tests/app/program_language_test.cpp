#include "program_language.h"

#include <QGlyphRun>
#include <QGuiApplication>
#include <QQmlEngine>
#include <QTest>
#include <QTextLayout>

#include "app_state.h"
#include "app_window.h"
#include "records/app_settings.h"

class ProgramLanguageTest : public QObject {
  Q_OBJECT

  static QList<quint32> drawn(const QString &text) {
    QTextLayout layout(text, QGuiApplication::font());
    layout.beginLayout();
    layout.createLine();
    layout.endLayout();
    return layout.glyphRuns().value(0).glyphIndexes();
  }

 private slots:
  // Both languages share the character, and write it differently.
  void eachLanguageHasItsOwnLetters() {
    QGuiApplication::setFont(QFont("Inter"));
    AppState state;
    QQmlEngine engine;
    engine.addImportPath("qrc:/");
    AppWindow window(engine);
    const ProgramLanguage language(state, window, engine);
    const auto speak = [&](const QString &locale) {
      state.appSettingProvider.update([&](AppSettingProps &settings) { settings.locale = locale; });
    };
    speak("ja");
    const QList<quint32> japanese = drawn("直");
    speak("zh_CN");
    QVERIFY(drawn("直") != japanese);
  }
};
QTEST_MAIN(ProgramLanguageTest)
#include "program_language_test.moc"
