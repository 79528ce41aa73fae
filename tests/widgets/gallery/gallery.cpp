/*
 * Starts a window that shows sample pages of the kit, set up by command line options for size,
 * theme, text scale and language. The options are read first, then translations and theme are set,
 * and the QML is loaded after that, so its first frame already has them. Timers then press a
 * button, send keys and save a picture while the event loop runs, and the picture ends the
 * program.
 */
#include <QCommandLineParser>
#include <QDir>
#include <QFontDatabase>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QQmlApplicationEngine>
#include <QQuickStyle>
#include <QQuickWindow>
#include <QScreen>
#include <QTimer>

#include "message_catalog.h"
#include "stray_input.h"
#include "theme_colors.h"

// Shows the kit in a window, or saves its picture and ends.
int main(int argc, char **argv) {
  qputenv("QML_DISABLE_DISK_CACHE", "1");  // it keeps views that were compiled for another version of the code
  QGuiApplication app(argc, argv);
  const StrayInput strayInput;
  if (QFontDatabase::hasFamily("Inter")) QGuiApplication::setFont(QFont("Inter"));
  QQuickStyle::setStyle("Basic");

  QCommandLineParser options;
  options.addHelpOption();
  // The page names come from the resources: ButtonsSample.qml, for example, gives Buttons. A new
  // sample is listed in the help without a change here.
  QStringList pages = QDir(":/Gallery").entryList({"*Sample.qml"});
  pages.replaceInStrings("Sample.qml", "");
  options.addOptions({{"page", pages.join(", ") + ", or the address of another one.", "name", "Buttons"},
                      {"width", "Width of the window.", "pixels", "1280"},
                      {"height", "Height of the window.", "pixels", "860"},
                      {"dark", "The dark theme."},
                      {"black", "The dark theme in pure black."},
                      {"scale", "Text scale.", "factor", "1"},
                      {"language", "en, zh_CN, ja or ru.", "name", "en"},
                      {"press", "Press this button first, such as question on the page Overlays.", "name"},
                      {"keys", "Press these keys then, such as Tab,Tab,Space.", "names"},
                      {"picture", "Save a picture and end.", "file"},
                      {"wait", "Before the picture is taken.", "milliseconds", "600"}});
  options.process(app);

  MessageCatalog texts(options.value("language"));
  QCoreApplication::installTranslator(&texts);

  QQmlApplicationEngine engine;
  engine.addImportPath("qrc:/");
  ThemeColors &theme = ThemeColors::of(engine);
  // Pure black is a form of the dark theme, so it switches dark on by itself.
  theme.setDark(options.isSet("dark") || options.isSet("black"));
  theme.setPureBlack(options.isSet("black"));
  theme.setProperty("textScale", options.value("scale").toDouble());
  engine.setInitialProperties({{"page", options.value("page")},
                               {"pages", pages},
                               {"width", options.value("width").toInt()},
                               {"height", options.value("height").toInt()}});
  engine.load("qrc:/Gallery/Gallery.qml");
  if (engine.rootObjects().isEmpty()) return 1;

  auto *window = qobject_cast<QQuickWindow *>(engine.rootObjects().first());
  window->requestActivate();
  // Without the option the name is empty and says nothing about a button, so isSet has to decide
  // as well.
  if (auto *button = window->findChild<QObject *>(options.value("press")); button && options.isSet("press"))
    QTimer::singleShot(200, button, [button] { QMetaObject::invokeMethod(button, "clicked"); });
  // By default the click comes at 200 milliseconds, the keys at 500 and the picture at 600. The
  // references stay valid because the loop runs inside main.
  QTimer::singleShot(500, window, [&] {
    for (const QString &name : options.value("keys").split(u',', Qt::SkipEmptyParts))
      for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease}) {
        QKeyEvent key(type, QKeySequence(name)[0].key(), Qt::NoModifier);
        QCoreApplication::sendEvent(window, &key);
      }
  });
  if (const QString file = options.value("picture"); !file.isEmpty())
    QTimer::singleShot(options.value("wait").toInt(), window, [=] {
      QCoreApplication::exit(window->screen()->grabWindow(window->winId()).save(file) ? 0 : 1);
    });
  return app.exec();
}
