#include "geodata_controller.h"
#include "../proxies/nodes_program.h"

class GeodataControllerTest : public QObject {
  Q_OBJECT

 private slots:
  void oneThatFailsLeavesTheOthersToGoOn_data() {
    QTest::addColumn<QByteArray>("switches");
    QTest::addColumn<QString>("told");  // beside what the core tells itself
    QTest::newRow("none fails") << QByteArray("{}") << qtTrId("allGeodataUpdated");
    QTest::newRow("the core can't") << QByteArray(R"({"answers":{"updateGeoData":[null,"no space left"]}})") << "";
    QTest::newRow("the call fails") << QByteArray(
                                           R"({"errors":{"updateGeoData":[{"code":"busy","message":"Not now"}]}})")
                                    << qtTrId("geoUpdateFailed").arg("GEOIP");
  }
  void oneThatFailsLeavesTheOthersToGoOn() {
    QFETCH(QByteArray, switches);
    QFETCH(QString, told);
    NodesProgram program;
    program.switchCore(parseJson(switches));
    GeodataController geodata(program.api, program.toasts);
    program.toasts.show(qtTrId("geoUpdating").arg("MMDB"));
    geodata.updateAllGeoResources();
    geodata.updateAllGeoResources();
    geodata.updateGeoResource("GEOIP");
    QCOMPARE(geodata.updating(), QStringList("GEOIP"));
    QTRY_VERIFY_WITH_TIMEOUT(!geodata.isUpdatingAll(), 15000);
    QCOMPARE(program.core.calls().count("updateGeoData"), 4);
    QCOMPARE(program.toast(), told);
  }
};
QTEST_MAIN(GeodataControllerTest)
#include "geodata_controller_test.moc"
