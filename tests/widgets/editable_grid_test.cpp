/*
 * Checks a tile grid twice over: the bare placement of given sizes from a data table, and a live
 * QML grid that is dragged and emptied through a test window. The QML side counts its changes and
 * joins the texts of the current tiles into one string, so the tests read the order there and the
 * positions from the items. Positions settle over time and are awaited.
 */
#include "grid_placement.h"
#include "test_window.h"

class EditableGridTest : public QObject {
  Q_OBJECT

  // Three tiles of 100 by 50 beside each other.
  static void showGrid(TestWindow &page) {
    // A width of 320 less two gaps of 10 leaves 100 for each column. The tiles therefore start at
    // 0, 110 and 220 in the grid, which is 50, 160 and 270 in the window, where the mouse
    // positions count.
    page.show(R"(
      EditableGrid {
        id: grid
        objectName: "grid"
        property int changes: 0
        property string rest: ""
        x: 50; y: 50; width: 320; columnCount: 3; spacing: 10
        tiles: [{ text: "a", view: tile }, { text: "b", view: tile }, { text: "c", view: tile }]
        onChanged: { ++changes; rest = currentTiles().map(tile => tile.text).join("") }
        Component { id: tile; Rectangle { implicitHeight: 50 } }
      })");
  }

 private slots:
  void placesTiles_data() {
    QTest::addColumn<QList<QSizeF>>("tiles");
    QTest::addColumn<QList<QPointF>>("places");
    // In a grid of 210, with 10 between the tiles.
    QTest::newRow("none") << QList<QSizeF>{} << QList<QPointF>{};
    QTest::newRow("beside each other, then below")
        << QList<QSizeF>{{100, 50}, {100, 50}, {100, 50}} << QList<QPointF>{{0, 0}, {110, 0}, {0, 60}};
    QTest::newRow("below the lower one") << QList<QSizeF>{{100, 90}, {100, 50}, {100, 50}}
                                         << QList<QPointF>{{0, 0}, {110, 0}, {110, 60}};
    // Below the right tile there is room from 60, below the left one from 60.9. Less than a pixel
    // does not count, so the left place wins.
    QTest::newRow("left, if the heights hardly differ")
        << QList<QSizeF>{{100, 50.9}, {100, 50}, {100, 50}} << QList<QPointF>{{0, 0}, {110, 0}, {0, 60.9}};
    QTest::newRow("wide, below both") << QList<QSizeF>{{100, 90}, {100, 50}, {210, 50}}
                                      << QList<QPointF>{{0, 0}, {110, 0}, {0, 100}};
    QTest::newRow("never above a wide one")
        << QList<QSizeF>{{100, 50}, {210, 50}, {100, 50}} << QList<QPointF>{{0, 0}, {0, 60}, {0, 120}};
    // The second tile would end at 110 + 100.5 = 210.5, half a pixel past the grid, and still
    // stays in the row.
    QTest::newRow("wider by a rounding error")
        << QList<QSizeF>{{100, 50}, {100.5, 50}} << QList<QPointF>{{0, 0}, {110, 0}};
    QTest::newRow("wider than the grid") << QList<QSizeF>{{100, 50}, {300, 50}} << QList<QPointF>{{0, 0}, {0, 60}};
  }
  void placesTiles() {
    QFETCH(QList<QSizeF>, tiles);
    QTEST(placeTiles(tiles, 210, 10), "places");
  }

  void movesTilesByMouse() {
    TestWindow page;
    showGrid(page);
    QQuickItem *grid = page.item("grid");
    QTRY_COMPARE(page.item("tile-2")->x(), 220);

    QTest::mousePress(page.window.get(), Qt::LeftButton, {}, {100, 75});
    for (int x = 110; x <= 330; x += 20) QTest::mouseMove(page.window.get(), {x, 75});
    QTRY_COMPARE(page.item("tile-1")->x(), 0);  // makes room
    // Making room during the drag is no change yet; the new order is reported on release.
    QCOMPARE(grid->property("changes"), 0);
    QTest::mouseRelease(page.window.get(), Qt::LeftButton, {}, {330, 75});
    QCOMPARE(grid->property("rest"), "bca");
    QTRY_COMPARE(page.item("tile-0")->x(), 220);

    // Let go before the others have made room, it stays where it was.
    QTest::mousePress(page.window.get(), Qt::LeftButton, {}, {270, 75});
    for (int x = 260; x >= 90; x -= 20) QTest::mouseMove(page.window.get(), {x, 75});
    QTest::mouseRelease(page.window.get(), Qt::LeftButton, {}, {90, 75});
    QTRY_COMPARE(page.item("tile-0")->x(), 220);
    QCOMPARE(grid->property("rest"), "bca");
  }

  void removesTiles() {
    TestWindow page;
    showGrid(page);
    QQuickItem *grid = page.item("grid");
    for (const QString left : {"bc", "c", ""}) {
      // The names keep the first numbering: with "bc", "c" and "" left, the tiles 0, 1 and 2 are
      // deleted, and the count of changes reaches 1, 2 and 3.
      page.click("tile-delete-" + QString::number(2 - left.size()));
      QTRY_COMPARE(grid->property("changes"), 3 - left.size());
      QCOMPARE(grid->property("rest"), left);
    }
    QTRY_COMPARE(grid->implicitHeight(), 0);
  }
};
QTEST_MAIN(EditableGridTest)
#include "editable_grid_test.moc"
