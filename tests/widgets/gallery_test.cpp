#include <QtGui/private/qguiapplication_p.h>
#include <qpa/qplatformaccessibility.h>
#include <qpa/qplatformintegration.h>

#include "test_window.h"

// What every control of the kit has to do, tried on the pages of the gallery.
class GalleryTest : public QObject {
  Q_OBJECT

  static QStringList samples() {
    return QFileInfo(QFINDTESTDATA("widgets/gallery/Gallery.qml")).dir().entryList({"*Sample.qml"});
  }

  static void show(TestWindow &page, const QString &sample) {
    const auto file = QUrl::fromLocalFile(QFINDTESTDATA("widgets/gallery/" + sample));
    page.show(sample.chopped(4).toLatin1() + " { anchors.fill: parent }", file.resolved(QUrl("page.qml")));
  }

  template <class Visit>
  static void visitShown(QQuickItem *item, Visit visit) {
    if (!item->isVisible() || item->opacity() == 0) return;
    visit(item);
    for (QQuickItem *child : item->childItems()) visitShown(child, visit);
  }

  // A field shows it by its frame, all else by a ring.
  static bool isSeen(QQuickItem *focused) {
    bool seen = focused->inherits("QQuickTextInput") || focused->inherits("QQuickTextEdit") ||
                QByteArray(focused->metaObject()->className()).startsWith("DropDown");
    visitShown(focused, [&](const QQuickItem *item) { seen |= item->objectName() == "focus-ring"; });
    return seen;
  }

  static QString described(const QQuickItem *item) {
    return QStringLiteral("%1 \"%2\"").arg(item->metaObject()->className(), item->property("text").toString());
  }

 private slots:
  void initTestCase() {
    // As if an assistive tool were there; else controls don't tell their names.
    QGuiApplicationPrivate::platformIntegration()->accessibility()->setActive(true);
  }

  void fitsAnyWindow_data() {
    QTest::addColumn<QString>("sample");
    QTest::addColumn<int>("width");
    QTest::addColumn<QString>("language");
    QTest::addColumn<double>("textScale");
    for (const QString &sample : samples()) {
      QTest::addRow("%s, wide", qPrintable(sample)) << sample << 1280 << "zh_CN" << 1.0;
      QTest::addRow("%s, narrow", qPrintable(sample)) << sample << 380 << "ru" << 1.4;
    }
  }
  // Nothing reaches beyond the window, and QML has nothing to complain about, such as a binding loop.
  void fitsAnyWindow() {
    QFETCH(QString, sample);
    QFETCH(int, width);
    QFETCH(QString, language);
    QFETCH(double, textScale);
    TestWindow page({width, 700});
    page.texts.setLanguage(language);
    ThemeColors::of(page.engine).setProperty("textScale", textScale);
    show(page, sample);
    QTest::qWait(100);

    QStringList outside;
    visitShown(page.window->contentItem(), [&](QQuickItem *item) {
      if (!item->inherits("QQuickText")) return;
      const QRectF place = item->mapRectToScene({0, 0, item->width(), item->height()});
      if (place.left() < 0 || place.right() > width) outside.append(described(item));
    });
    QVERIFY2(outside.isEmpty(), qPrintable(outside.join(u'\n')));
  }

  void worksByKeyboard_data() {
    QTest::addColumn<QString>("sample");
    for (const QString &sample : samples()) QTest::newRow(qPrintable(sample)) << sample;
  }
  // The Tab key reaches each control that takes the keyboard, shows where it is, and assistive tools know its name.
  void worksByKeyboard() {
    QFETCH(QString, sample);
    TestWindow page;
    show(page, sample);
    QSet<QQuickItem *> controls;
    visitShown(page.window->contentItem(), [&](QQuickItem *item) {
      if (item->activeFocusOnTab() && item->isEnabled()) controls.insert(item);
    });
    QVERIFY(controls.size() > 1);

    QSet<QQuickItem *> reached;
    QStringList faults;
    for (int i = 0; i <= controls.size(); ++i) {
      page.press(Qt::Key_Tab);
      QQuickItem *item = page.window->activeFocusItem();
      if (reached.contains(item)) continue;
      reached.insert(item);
      const QAccessibleInterface *known = QAccessible::queryAccessibleInterface(item);
      if (!known || known->text(QAccessible::Name).isEmpty()) faults.append("no name: " + described(item));
      if (!isSeen(item)) faults.append("focus isn't seen: " + described(item));
    }
    for (const QQuickItem *item : controls - reached) faults.append("not reached: " + described(item));
    QVERIFY2(faults.isEmpty(), qPrintable(faults.join(u'\n')));
  }
};
QTEST_MAIN(GalleryTest)
#include "gallery_test.moc"
