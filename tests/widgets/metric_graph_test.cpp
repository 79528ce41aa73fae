#include "metric_graph.h"

#include <QPolygonF>
#include <QTest>

class MetricGraphTest : public QObject {
  Q_OBJECT

 private slots:
  void placesValues_data() {
    QTest::addColumn<QList<double>>("values");
    QTest::addColumn<QPolygonF>("line");
    // In a box of 100 by 22, of which the line's own width takes 2.
    QTest::newRow("none") << QList<double>{} << QPolygonF();
    QTest::newRow("one, at the right") << QList<double>{5} << QPolygonF(QList<QPointF>{{100, 1}});
    QTest::newRow("as high as the highest")
        << QList<double>{0, 5, 10} << QPolygonF(QList<QPointF>{{0, 21}, {50, 11}, {100, 1}});
    QTest::newRow("flat while nothing runs") << QList<double>{0, 0} << QPolygonF(QList<QPointF>{{0, 21}, {100, 21}});
  }
  void placesValues() {
    QFETCH(QList<double>, values);
    QTEST(metricLine(values, {100, 22}), "line");
  }

  void showsTheLast60() {
    QList<double> values(61, 1);
    values.first() = 100;
    const QPolygonF line = metricLine(values, {59, 22});
    QCOMPARE(line.size(), 60);
    QCOMPARE(line.first(), QPointF(0, 1));
  }
};
QTEST_GUILESS_MAIN(MetricGraphTest)
#include "metric_graph_test.moc"
