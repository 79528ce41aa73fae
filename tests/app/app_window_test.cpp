#include "app_window.h"

#include <QPointer>
#include <QQmlComponent>
#include <QQuickItem>
#include <QTest>

class AppWindowTest : public QObject {
  Q_OBJECT

 private slots:
  // A layout that still knew the former rows would crash.
  void whatHasNewRowsMayMoveBeforeTheNextFrame() {
    QQmlEngine engine;
    engine.addImportPath("qrc:/");
    AppWindow window(engine);
    QQmlComponent component(&engine);
    component.setData(R"(
        import QtQuick
        import QtQuick.Layouts
        ColumnLayout { property var rows: ["a", "b"]; Repeater { model: parent.rows; Text { text: modelData } } }
    )",
                      {});
    const std::unique_ptr<QObject> object(component.create());
    auto *layout = qobject_cast<QQuickItem *>(object.get());
    QVERIFY2(layout, qPrintable(component.errorString()));
    layout->setParentItem(window.window().contentItem());
    const QPointer<QQuickItem> former = layout->childItems().constFirst();
    layout->setProperty("rows", QVariantList{"c", "d"});
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    QVERIFY(!former);
    layout->setWidth(300);
    QCOMPARE(layout->childItems().constFirst()->property("text").toString(), "c");
  }

  void staysAsLargeAsTheUserHasMadeIt() {
    QQmlEngine engine;
    engine.addImportPath("qrc:/");
    AppWindow window(engine);
    window.window().showMaximized();
    window.appear();
    QCOMPARE(window.window().windowStates(), Qt::WindowMaximized);
    window.hide();
    window.appear();
    QCOMPARE(window.window().windowStates(), Qt::WindowMaximized);
  }

  void leavesTheFullScreenBeforeItGoes() {
    QQmlEngine engine;
    engine.addImportPath("qrc:/");
    AppWindow window(engine);
    window.window().showMaximized();
    window.window().showFullScreen();
    QVERIFY(QTest::qWaitForWindowExposed(&window.window()));
    window.hide();
    QTRY_VERIFY(!window.window().isVisible());
    window.appear();
    QVERIFY(window.window().isVisible());
    QCOMPARE(window.window().windowStates(), Qt::WindowMaximized);
  }
};
QTEST_MAIN(AppWindowTest)
#include "app_window_test.moc"
