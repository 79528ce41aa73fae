#include "../widgets/test_services.h"
#include "../widgets/test_window.h"
#include "core_logs_page_controller.h"

// A page whose list grows while it is read.
class CoreLogsPageTest : public QObject {
  Q_OBJECT

  static constexpr int capacity = 200;

  Provider<BoundedList<Log>> m_lines{BoundedList<Log>(capacity)};
  int m_count = 0;

  void log(int count) {
    for (; count > 0; --count)
      m_lines.update(
          [&](BoundedList<Log> &lines) { lines.add({.payload = QStringLiteral("line %1").arg(m_count++)}); });
  }

  // The text of that line, if it is on the screen.
  static QQuickItem *lineIn(QQuickItem *item, int number) {
    if (item->objectName() == "log-text" && item->property("text") == QStringLiteral("line %1").arg(number))
      return item->isVisible() ? item : nullptr;
    for (QQuickItem *child : item->childItems())
      if (QQuickItem *line = lineIn(child, number)) return line;
    return nullptr;
  }

 private slots:
  void whoReadsIsLeftAloneUntilHeWantsTheEnd() {
    TestProgram program;
    CoreLogsPageController logs(m_lines, program.dialogs, program.toasts, {});
    log(capacity);
    TestWindow page({800, 600});
    page.engine.rootContext()->setContextProperty("logs", &logs);
    page.show(R"(PageStack { anchors.fill: parent
                   Component.onCompleted: push("qrc:/Tarsil/Dashboard/CoreLogsPage.qml", { records: logs }) })");
    const auto line = [&](int number) { return lineIn(page.window->contentItem(), number); };
    QTRY_VERIFY(line(capacity - 1));

    QWheelEvent up({400, 300}, {400, 300}, {}, {0, 120}, {}, {}, Qt::NoScrollPhase, false);
    for (int i = 0; i < 5; ++i) QCoreApplication::sendEvent(page.window.get(), &up);
    QTest::qWait(500);
    QQuickItem *read = line(capacity - 8);
    QVERIFY(read);
    QMetaObject::invokeMethod(read, "selectAll");
    const qreal place = read->mapToScene({}).y();

    for (int i = 0; i < 10; ++i) {
      log(5);
      QTest::qWait(100);
    }
    QTRY_COMPARE(logs.rows()->data(logs.rows()->index(capacity - 1, 0)).toMap()["text"],
                 QStringLiteral("line %1").arg(m_count - 1));
    QCOMPARE(line(capacity - 8), read);
    QCOMPARE(read->mapToScene({}).y(), place);
    QCOMPARE(read->property("selectedText"), QStringLiteral("line %1").arg(capacity - 8));

    page.click("follow-end");
    QTRY_VERIFY(line(m_count - 1));
    log(20);
    QTRY_VERIFY(line(m_count - 1));

    page.press(Qt::Key_Home);
    QVERIFY(page.item("records")->property("atYBeginning").toBool());

    // The keyboard goes on with the button that replaces the pressed one.
    page.press(Qt::Key_Return);
    QCOMPARE(page.item("records")->property("follow"), true);
    QTRY_VERIFY(page.item("follow-end")->hasActiveFocus());
  }
};
QTEST_MAIN(CoreLogsPageTest)
#include "core_logs_page_test.moc"
