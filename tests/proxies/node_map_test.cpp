#include "node_map.h"

#include <QTest>

#include "land_picture.h"
#include "map_camera.h"

class NodeMapTest : public QObject {
  Q_OBJECT

  static GeoPoint pointOf(const QPointF &place) {
    return {qRadiansToDegrees(std::atan(std::sinh(M_PI * (1 - 2 * place.y())))), place.x() * 360 - 180};
  }

 private slots:
  // Whoever draws the picture anew sees here whether it still lies under the places, and has no bars at the date line.
  void thePictureLiesUnderThePlaces_data() {
    QTest::addColumn<GeoPoint>("point");
    QTest::addColumn<bool>("isLand");
    for (const char *country : {"RU", "US", "BR", "AU", "IN", "ZA", "DE", "CN", "SA", "KZ"})
      QTest::newRow(country) << *countryCentre(country) << true;
    QTest::newRow("Antarctica") << GeoPoint{-84, 0} << true;
    QTest::newRow("east of Chukotka's end") << GeoPoint{67, 179.9} << true;
    QTest::newRow("west of it") << GeoPoint{67, -179.9} << true;
    for (const int latitude : {-60, -30, 0, 30, 50, 80})
      for (const int longitude : {-179, -160, -30})
        QTest::addRow("sea at %d %d", latitude, longitude)
            << GeoPoint{double(latitude), double(longitude)} << (latitude == 80 && longitude == -30);
  }
  void thePictureLiesUnderThePlaces() {
    static const QImage picture = drawLand({0, 0, 1, 1}, {2048, 2048}, 1.5, false);
    QFETCH(GeoPoint, point);
    const QPointF place = placeOnMap(point) * picture.width();
    QTEST(qAlpha(picture.pixel(place.toPoint())) > 128, "isLand");
  }

  void nodesStandAroundTheirCountry() {
    QList<NodeMapEntry> nodes{{"Moon", "XX"}, {"Vega", ""}};
    for (const char *name : {"A", "B", "C", "A"}) nodes.append(NodeMapEntry{name, "JP"});
    nodes.append(NodeMapEntry{"Fiji side", "NZ"});
    const QList<NodeMapEntry> placed = placeNodes(nodes);
    QCOMPARE(placed.size(), 4);
    QCOMPARE(placed[0].place, placeOnMap(*countryCentre("JP")));
    const GeoPoint third = pointOf(placed[2].place);
    const double angle = 2 * M_PI * (3 - std::sqrt(5)), radius = std::sqrt(2) * 0.75 + 1.3;
    QCOMPARE(third.latitude, 36.2 + std::sin(angle) * radius);
    QCOMPARE(third.longitude, 138.3 + std::cos(angle) * radius);
    // With a hundred nodes, those of New Zealand reach beyond the date line.
    for (int i = 0; i < 200; ++i) nodes.append(NodeMapEntry{QString::number(i), "NZ"});
    for (const NodeMapEntry &node : placeNodes(nodes)) QVERIFY(QRectF(0, 0, 1, 1).contains(node.place));
  }

  void whereTheUserIs_data() {
    QTest::addColumn<IpInfo>("location");
    QTest::addColumn<double>("latitude");
    QTest::newRow("coordinates") << IpInfo{.countryCode = "US", .latitude = 1.5, .longitude = 2} << 1.5;
    QTest::newRow("impossible ones") << IpInfo{.countryCode = "US", .latitude = 91, .longitude = 2} << 39.8;
    QTest::newRow("country") << IpInfo{.countryCode = " jp "} << 36.2;
    QTest::newRow("China") << IpInfo{.countryCode = "cn"} << 39.9042;
    QTest::newRow("unknown country") << IpInfo{.countryCode = "XX"} << 0.0;
  }
  void whereTheUserIs() {
    QFETCH(IpInfo, location);
    QTEST(countryCoordinates(location).value_or(GeoPoint()).latitude, "latitude");
  }

  void theCameraStaysInTheWorld() {
    MapCamera camera;
    camera.setCentre({0.9, 0.5});  // before the map has its size
    camera.setProperty("view", QSizeF(400, 300));
    camera.setZoom(2);
    QCOMPARE(camera.world(), QRectF(-400, -250, 800, 800));
    camera.drag(-5000, 5000);
    QCOMPARE(camera.world().topLeft(), QPointF(-400, 0));
    camera.drag(10, 0);  // moves at once, however far one has pulled before
    QCOMPARE(camera.world().x(), -390);
    camera.setZoom(0);
    QCOMPARE(camera.world(), QRectF(0, 0, 400, 400));
  }

  void whatThePointerIsOnStaysThere() {
    MapCamera camera;
    camera.setProperty("view", QSizeF(400, 300));
    camera.setZoom(2);
    const QPointF pointer(300, 100);
    const auto below = [&] { return (pointer - camera.world().topLeft()) / camera.world().width(); };
    const QPointF before = below();
    camera.zoomAt(pointer, 3.5);
    QCOMPARE(below(), before);
  }
};
QTEST_GUILESS_MAIN(NodeMapTest)
#include "node_map_test.moc"
