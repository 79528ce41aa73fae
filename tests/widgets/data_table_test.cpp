#include "test_window.h"

class DataTableTest : public QObject {
  Q_OBJECT

  static void show(TestWindow &page, const QByteArray &size) {
    page.show(R"(DataTable { id: table; objectName: "table"; model: 2000; )" + size + R"(
      columns: [{ title: "Order", share: 2 }, { title: "Sum", share: 1, toRight: true }]
      row: TableRow { id: row; required property int index; objectName: "row"
        AppText { objectName: "order-" + row.index; text: row.index }
        AppText { objectName: "sum-" + row.index; text: "¥1" } }
      card: Text { objectName: "card" } })");
  }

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
    QTRY_COMPARE(right("sum-0"), 900 - 1 - 18.0);
    QCOMPARE(right("sum-1"), right("sum-0"));
    QCOMPARE(right("order-1"), right("order-0"));
  }

  void aLongTableMakesOnlyWhatIsSeen() {
    TestWindow page;
    show(page, "width: 900; height: 500");
    QTRY_VERIFY(count(page.item("table"), "row") > 5);
    QVERIFY(count(page.item("table"), "row") < 40);
  }

  void showsCardsWhereRowsDontFit() {
    TestWindow page;
    show(page, "width: 400; height: 500");
    QTRY_VERIFY(page.item("card"));
    QVERIFY(!page.item("row"));
  }
};
QTEST_MAIN(DataTableTest)
#include "data_table_test.moc"
