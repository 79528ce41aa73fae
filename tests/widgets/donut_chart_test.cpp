/*
 * Checks how two sets of shares blend and how values divide a ring of 360 degrees, with empty,
 * zero and mismatched input.
 */
#include "donut_chart.h"

#include <QTest>

class DonutChartTest : public QObject {
  Q_OBJECT

 private slots:
  void mixesShares() {
    QCOMPARE(mixedShares({1, 10}, {100, 10}, 0.5), (QList<double>{11, 11}));
    QCOMPARE(mixedShares({0, 0}, {0, 1}, 1), (QList<double>{1, 2}));
    // Lists of different lengths have no pairs to blend, so the target comes back unchanged.
    QCOMPARE(mixedShares({1}, {100, 10}, 0.5), (QList<double>{100, 10}));
  }

  void partsTheRing() {
    QVERIFY(donutArcs({}, 100, 10).isEmpty());
    QVERIFY(donutArcs({0, 0}, 100, 10).isEmpty());
    QVERIFY(donutArcs({1}, 5, 10).isEmpty());
    const QList<DonutArc> arcs = donutArcs({3, 0, 1}, 100, 0);
    QCOMPARE(arcs, (QList<DonutArc>{{0, 270}, {270, 0}, {270, 90}}));
  }
};
QTEST_GUILESS_MAIN(DonutChartTest)
#include "donut_chart_test.moc"
