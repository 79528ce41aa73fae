#pragma once

#include <QAccessible>
#include <QQmlComponent>
#include <QQmlContext>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickWindow>
#include <QSignalSpy>
#include <QTest>

#include "message_catalog.h"
#include "spoken_control.h"
#include "stray_input.h"
#include "theme_colors.h"

// A window for a view of the kit. Whatever QML complains about fails the test.
class TestWindow {
 public:
  explicit TestWindow(QSize size = {1280, 860}) : m_size(size) {
    instance() = this;
    m_earlier = qInstallMessageHandler([](QtMsgType type, const QMessageLogContext &context, const QString &text) {
      if (type != QtDebugMsg && type != QtInfoMsg) instance()->m_complaints.append(text);
      instance()->m_earlier(type, context, text);
    });
    QCoreApplication::installTranslator(&texts);
    QAccessible::installFactory(spokenControl);
    engine.addImportPath("qrc:/");
  }
  ~TestWindow() {
    window.reset();
    qInstallMessageHandler(m_earlier);
    // Outside of a test function a failure can't be reported better.
    if (!m_complaints.isEmpty()) QTest::qFail(qPrintable(m_complaints.join(u'\n')), __FILE__, __LINE__);
  }

  // The QML is the content of an ApplicationWindow.
  void show(const QByteArray &content, const QUrl &base = {}) {
    QQmlComponent component(&engine);
    component.setData(
        "import QtQuick\nimport QtQuick.Controls\nimport QtQuick.Layouts\n"
        "import Tarsil.Widgets\nApplicationWindow { color: Theme.page\n" +
            content + "}",
        base);
    window.reset(qobject_cast<QQuickWindow *>(component.create()));
    QVERIFY2(window, qPrintable(component.errorString()));
    window->resize(m_size);
    window->show();
    window->requestActivate();
    QVERIFY(QTest::qWaitForWindowActive(window.get()));
  }

  // The item that bears the name, also in dialogs; one that is shown if there are several.
  QQuickItem *item(const QString &objectName) const {
    QQuickItem *found = nullptr;
    findBelow(window->contentItem(), objectName, found);
    return found;
  }

  // What it says; empty if it isn't there.
  QString textOf(const QString &objectName) const {
    const QQuickItem *found = item(objectName);
    return found ? found->property("text").toString() : QString();
  }

  void click(const QString &objectName) {
    QTRY_VERIFY2(item(objectName) && item(objectName)->isVisible(), qPrintable(objectName));
    // A dialog takes no click before the time of a double click is over.
    QTRY_VERIFY(!item("click-guard") || !item("click-guard")->isVisible());
    // What is new gets its place with the next frame.
    QSignalSpy drawn(window.get(), &QQuickWindow::frameSwapped);
    window->update();
    QVERIFY(drawn.wait());
    const QQuickItem *target = item(objectName);
    QTest::mouseClick(window.get(), Qt::LeftButton, {},
                      target->mapToScene({target->width() / 2, target->height() / 2}).toPoint());
  }
  void press(Qt::Key key, Qt::KeyboardModifiers modifiers = {}) { QTest::keyClick(window.get(), key, modifiers); }
  void type(const QString &text) {
    for (const QChar letter : text) QTest::keyClick(window.get(), letter.toLatin1());
  }

  MessageCatalog texts{"en"};
  QQmlEngine engine;
  std::unique_ptr<QQuickWindow> window;
  const StrayInput strayInput;

 private:
  static TestWindow *&instance() {
    static TestWindow *present = nullptr;
    return present;
  }
  static void findBelow(QQuickItem *parent, const QString &objectName, QQuickItem *&found) {
    if (parent->objectName() == objectName && (!found || parent->isVisible())) found = parent;
    for (QQuickItem *child : parent->childItems()) findBelow(child, objectName, found);
  }

  const QSize m_size;
  QtMessageHandler m_earlier = nullptr;
  QStringList m_complaints;
};
