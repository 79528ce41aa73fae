/*
 * Builds a DataTable from QML text in a test window and checks where its cells stand, how many
 * rows exist and where the focus goes. Items are found by objectName, so the names written in the
 * QML tie the page to the checks. Layout settles in the event loop, so a test first waits for one
 * sign of it with a QTRY macro or a pause and may then compare the rest at once.
 */
#include "test_window.h"

class DataTableTest : public QObject {
  Q_OBJECT

  static void show(TestWindow &page, const QByteArray &size) {
    // The size is spliced into the QML as it is, so it has to be a valid run of properties such as
    // "width: 900; height: 500".
    page.show(R"(DataTable { id: table; objectName: "table"; model: 2000; )" + size + R"(
      columns: [{ title: "Order", share: 2 }, { title: "Sum", share: 1, toRight: true }]
      row: TableRow { id: row; required property int index; objectName: "row"
        AppText { objectName: "order-" + row.index; text: row.index }
        AppText { objectName: "sum-" + row.index; text: "¥1" } }
      card: Text { objectName: "card" } })");
  }

  // Walks the visual tree and counts the starting item too, so below must not be null.
  static int count(const QQuickItem *below, const QString &objectName) {
    int found = below->objectName() == objectName;
    for (const QQuickItem *child : below->childItems()) found += count(child, objectName);
    return found;
  }

 private slots:
  void cellsStandBelowEachOther() {
    TestWindow page;
    show(page, "width: 900; height: 500");
    const auto right = [&](const char *name) {
      const QQuickItem *cell = page.item(name);
      return cell->mapToScene({cell->width(), 0}).x();
    };
    // The right edge is due at 881, 19 pixels inside the table's. Waiting for this one cell lets
    // the layout finish, so the two comparisons after it need no wait.
    QTRY_COMPARE(right("sum-0"), 900 - 1 - 18.0);
    QCOMPARE(right("sum-1"), right("sum-0"));
    QCOMPARE(right("order-1"), right("order-0"));
  }

  void aLongTableMakesOnlyWhatIsSeen() {
    TestWindow page;
    show(page, "width: 900; height: 500");
    // The lower bound comes first and waits: an empty table would pass the upper one.
    QTRY_VERIFY(count(page.item("table"), "row") > 5);
    QVERIFY(count(page.item("table"), "row") < 40);
  }

  void aLongTableOnAPageMovesWithIt() {
    TestWindow page;
    page.show(R"(ScrollArea { id: area; objectName: "page"; width: 900; height: 500; contentHeight: table.height + 300
      DataTable { id: table; objectName: "table"; y: 300; width: 900; height: implicitHeight; model: 2000; page: area
        columns: [{ title: "Order", share: 1 }]
        card: Item {}
        row: TableRow { id: row; required property int index; objectName: "row"
          AppText { objectName: "order-" + row.index; text: row.index } } } })");
    QQuickItem *area = page.item("page");
    // 2000 rows of about 50 pixels give 100000, so the height has to count rows that were never
    // made.
    QTRY_VERIFY(area->property("contentHeight").toDouble() > 2000 * 50);
    QVERIFY(count(page.item("table"), "row") < 40);
    // The view is 500 high, so this is the lowest position the page can scroll to.
    area->setProperty("contentY", area->property("contentHeight").toDouble() - 500);
    QTRY_VERIFY(page.item("order-1999"));
    QVERIFY(count(page.item("table"), "row") < 40);
    // Measured against the area and not its content, so the last row has to start within the
    // lowest 100 pixels of the view.
    const double bottom = page.item("order-1999")->mapToItem(area, {0, 0}).y();
    QVERIFY(bottom > 400 && bottom < 500);
  }

  // Rows of different heights: where the list begins is a guess of its own, which each of them may change.
  void staysInPlaceWhereverThePageIsScrolled() {
    TestWindow page;
    page.show(R"(ScrollArea { id: area; objectName: "page"; anchors.fill: parent; contentHeight: table.height + 300
      DataTable { id: table; y: 300; width: area.width; height: implicitHeight; model: 200; page: area
        columns: [{ title: "Order", share: 1 }]
        card: Item { required property int index; width: 100; implicitHeight: 90 + index % 7 * 20; height: implicitHeight }
        row: TableRow { id: row; required property int index
          AppText { text: row.index } } } })");
    // This is the test's only check: from here on a binding loop reported by QML fails it.
    QTest::failOnWarning(QRegularExpression("loop detected"));
    for (int i = 0; i < 12; ++i) {
      // The steps jump both ways, to 0, 3701, 7402, 2103 and so on, while the width alternates
      // between 1200 and 500. Card heights run from 90 to 210.
      page.item("page")->setProperty("contentY", (i * 3701) % 9000);
      page.window->resize(i % 2 ? 500 : 1200, 400 + i * 20);
      QTest::qWait(60);
    }
  }

  void showsCardsWhereRowsDontFit() {
    TestWindow page;
    show(page, "width: 400; height: 500");
    QTRY_VERIFY(page.item("card"));
    QVERIFY(!page.item("row"));
  }

  void theKeyboardComesBackToARowThatHasBecomeACard() {
    TestWindow page;
    page.show(R"(DataTable { objectName: "table"; width: 900; height: 300; model: 3
        columns: [{ title: "Order", share: 1 }]
        row: TableRow { required property int index
          TextButton { objectName: "open-" + index; text: "Details"; onClicked: dialog.open() } }
        card: Item { id: card; required property int index; width: 200; height: 40
          TextButton { objectName: "open-" + card.index; text: "Details"; onClicked: dialog.open() } } }
      ConfirmationDialog { id: dialog; objectName: "question"; message: "Really?" })");
    // The row and the card give their button the same name, so one lookup finds whichever of them
    // exists.
    page.item("open-1")->forceActiveFocus();
    page.press(Qt::Key_Space);
    QTRY_VERIFY(page.item("question"));
    // The row holding the button goes away while the dialog is open, so the focus can't return to
    // the same item, only to its successor with the same index.
    page.item("table")->setWidth(400);
    QTest::qWait(500);
    page.press(Qt::Key_Escape);
    QTRY_VERIFY(!page.item("question"));
    QTRY_VERIFY(page.item("open-1")->hasActiveFocus());
  }
};
QTEST_MAIN(DataTableTest)
#include "data_table_test.moc"
