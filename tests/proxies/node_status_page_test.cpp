#include "../widgets/test_window.h"
#include "map_markers.h"
#include "node_status_controller.h"
#include "nodes_program.h"

class NodeStatusPageTest : public QObject {
  Q_OBJECT

  static QByteArray profile() {
    QByteArray nodes, names;
    for (int i = 0; i < 60; ++i) {
      const QByteArray name = QByteArray(i % 2 ? "Tokyo " : "London ") + QByteArray::number(i);
      nodes += "  - {name: " + name + ", type: ss, server: a.test, port: 1}\n";
      names += ", " + name;
    }
    return "proxies:\n" + nodes + "proxy-groups: [{name: Nodes, type: select, proxies: [DIRECT" + names +
           ", Far]}, {name: Far, type: select, proxies: [London 50]}]\nrules: [\"MATCH,Nodes\"]\n";
  }

  // It outlives the window.
  struct Controllers {
    Controllers() { program.state.currentPageLabelProvider.set(PageLabel::proxies); }

    // Only the first nodes; one of them is up.
    void tellOperatorsNodes() {
      const auto entry = [](const QString &name, bool isOnline) {
        return ServerNode{.name = name, .rate = 1.5, .tags = {"JP", "IEPL"}, .raw = {{{"is_online", isOnline}}}};
      };
      const QList nodes{entry("London 0", true), entry("Tokyo 1", false)};
      program.backendNodes.backendNodesProvider.set(std::make_shared<const ServerNodeList>(nodes));
      program.backendNodes.backendNodesCurrentProvider.set(true);
    }

    NodesProgram program{profile()};
    bool updated = true;
    const ProxiesSurroundings surroundings{
        .reloadSubscriptionInfo = [this]() -> QCoro::Task<bool> { co_return updated; }};
    CurrentGroup current{program.state, program.connection, program.proxies};
    NodeMapController map{program.state, program.backendNodes, current, PageLabel::proxies,
                          NodeMapController::Members::nodes};
    NodeStatusController status{{program.state, program.backendNodes, program.proxies, program.toasts, surroundings},
                                current,
                                map,
                                program.services};
  };

  struct Page : Controllers, TestWindow {
    Page() {
      engine.rootContext()->setContextProperty("page", &status);
      show(R"(Loader {
        anchors.fill: parent
        Component.onCompleted: setSource("qrc:/Tarsil/Proxies/NodeStatusView.qml", { status: page })
      })");
      QTRY_VERIFY(item("tarsil-node-row-London 0"));
    }
    QString value(const QString &name) const { return item(name)->property("value").toString(); }
    MapCamera &camera() const { return *window->findChild<MapCamera *>(); }
    QPoint onMap(const QString &node) const {
      const QRectF world = camera().world();
      const QPointF place = map.describe(node)["place"].toPointF();
      return window->findChild<MapMarkers *>()->mapToScene(world.topLeft() + place * world.width()).toPoint();
    }
    double place() const { return item("tarsil-node-status-scrollable-list")->property("contentY").toDouble(); }
  };

 private slots:
  void aPersonTestsAndTakesNodesWithoutLosingHisPlace() {
    Page page;
    page.item("tarsil-node-status-scrollable-list")->setProperty("contentY", 1500);
    QTRY_VERIFY(page.item("tarsil-node-row-London 30"));
    page.program.switchCore({{"nodes", {{"London 30", 45}, {"Tokyo 31", -1}}}});
    page.click("tarsil-node-status-delay-test");
    QVERIFY(page.status.testing());
    QTRY_COMPARE(page.textOf("tarsil-node-test-London 30"), "Latency 45 ms");
    page.click("tarsil-node-row-London 30");
    QTRY_COMPARE(page.program.state.selectedMapProvider.read().value("Nodes"), "London 30");
    QTRY_VERIFY(page.item("tarsil-node-row-London 30")->property("selected").toBool());
    QTRY_VERIFY(!page.status.testing());
    QCOMPARE(page.textOf("tarsil-node-test-Tokyo 31"), "Timeout");

    page.program.state.sessionProvider.set(std::make_shared<const SignedInSession>());
    QTRY_VERIFY(!page.status.refreshing() && page.item("tarsil-node-status-update")->isEnabled());
    page.click("tarsil-node-status-update");
    QTRY_COMPARE(page.program.toast(), qtTrId("nodeUpdateSuccess"));
    QCOMPARE(page.place(), 1500.0);
  }

  void theTabKeyComesToTheNodeInUse() {
    Page page;
    page.status.chooseNode("London 50");
    QTRY_VERIFY(page.item("tarsil-node-row-London 50"));
    QCOMPARE(page.place(), 0.0);
    page.item("tarsil-node-status-delay-test")->forceActiveFocus();
    page.press(Qt::Key_Tab);
    QVERIFY(page.item("tarsil-node-row-London 50")->hasActiveFocus());
    QVERIFY(page.place() > 0);
    page.press(Qt::Key_Tab);
    page.press(Qt::Key_Backtab);
    QVERIFY(page.item("tarsil-node-row-London 50")->hasActiveFocus());
  }

  void theNodeBehindAChosenGroupIsMarked() {
    Controllers controllers;
    QTRY_COMPARE(controllers.status.nodeCount(), 60);
    controllers.status.chooseNode("Far");
    QTRY_COMPARE(controllers.status.selectedRow(), 50);
  }

  void theFiguresAreTrue() {
    Page page;
    QCOMPARE(page.value("tarsil-node-status-node-count"), "60");
    QCOMPARE(page.value("tarsil-node-status-availability"), "--");
    page.tellOperatorsNodes();
    QTRY_COMPARE(page.value("tarsil-node-status-availability"), "2%");
    QCOMPARE(page.value("tarsil-node-status-country-count"), "1");
    QCOMPARE(page.map.nodeCount(), 60);
    QCOMPARE(NodeMapController(page.program.state, page.program.backendNodes, page.current, PageLabel::dashboard,
                               NodeMapController::Members::all)
                 .nodeCount(),
             2);
    QCOMPARE(page.item("tarsil-node-row-London 0")->property("rate"), "1.5x");
    QVERIFY(!page.item("tarsil-node-test-Tokyo 1")->isEnabled());
    page.click("tarsil-node-test-Tokyo 1");
    QCOMPARE(page.program.state.selectedMapProvider.read().value("Nodes"), "");

    page.program.state.offlineModeProvider.set(true);
    QTRY_COMPARE(page.value("tarsil-node-status-availability"), "--");
    page.program.state.offlineModeProvider.set(false);
    QTRY_COMPARE(page.value("tarsil-node-status-availability"), "2%");
    // The page asks for each session, and here nobody answers.
    page.program.state.sessionProvider.set(std::make_shared<const SignedInSession>());
    QTRY_COMPARE(page.value("tarsil-node-status-availability"), "--");
    page.tellOperatorsNodes();
    QTRY_COMPARE(page.value("tarsil-node-status-availability"), "2%");
    page.updated = false;
    page.click("tarsil-node-status-update");
    QTRY_COMPARE(page.program.toast(), qtTrId("requestFailed"));
    QTRY_COMPARE(page.value("tarsil-node-status-availability"), "--");

    const auto clear = [&] { page.program.state.groupsProvider.set({}); };  // the core may just be telling them
    QTRY_COMPARE((clear(), page.value("tarsil-node-status-node-count")), "0");
    QVERIFY(!page.item("tarsil-node-status-delay-test")->isEnabled());
  }

  void aMarkerTellsItsLatency() {
    Page page;
    const QPoint marker = page.onMap("Tokyo 1");
    QTest::mouseMove(page.window.get(), marker + QPoint(2, 2));
    QTest::mouseMove(page.window.get(), marker);
    QTRY_VERIFY(page.item("tarsil-map-node-dot-Tokyo 1"));
    QTest::mouseDClick(page.window.get(), Qt::LeftButton, {}, marker);
    QTRY_VERIFY(page.item("tarsil-map-node-label-Tokyo 1"));
    QCOMPARE(page.textOf("tarsil-map-node-latency"), "Not tested");
    page.program.switchCore({{"nodes", {{"Tokyo 1", 61}}}});
    page.click("tarsil-node-test-Tokyo 1");
    QTRY_COMPARE(page.textOf("tarsil-map-node-latency"), "RTT 61 ms");
    for (const bool hasNetwork : {false, true}) {
      page.program.foreground.setNetworkAvailable(hasNetwork);
      QTRY_COMPARE(page.textOf("tarsil-map-node-latency"), hasNetwork ? "RTT 61 ms" : "Not tested");
      QTRY_COMPARE(page.textOf("tarsil-node-test-Tokyo 1"), hasNetwork ? "Latency 61 ms" : "Not tested");
    }
    QTest::mouseClick(page.window.get(), Qt::LeftButton, {}, marker);
    QTRY_VERIFY(!page.item("tarsil-map-node-label-Tokyo 1"));
  }

  void theMapIsDraggedAndZoomed() {
    Page page;
    const QPoint marker = page.onMap("Tokyo 1"), way(40, 25);
    QTest::mousePress(page.window.get(), Qt::LeftButton, {}, marker);
    QTest::mouseMove(page.window.get(), marker + way / 2);
    QTest::mouseMove(page.window.get(), marker + way);
    QTest::mouseRelease(page.window.get(), Qt::LeftButton, {}, marker + way);
    QCOMPARE(page.onMap("Tokyo 1"), marker + way);
    QVERIFY(page.map.openedNode().isEmpty());

    const double zoom = page.camera().zoom();
    page.click("tarsil-map-zoom-in");
    page.click("tarsil-map-zoom-in");
    QTRY_COMPARE(page.camera().zoom(), zoom + 1);
    page.click("tarsil-map-reset");
    QTRY_COMPARE(page.onMap("Tokyo 1"), marker);
  }

  void behindAPageItLeavesTheWheelToIt() {
    Controllers controllers;
    TestWindow window;
    window.engine.rootContext()->setContextProperty("nodes", &controllers.map);
    window.show(R"(ScrollArea {
      objectName: "page"
      anchors.fill: parent
      contentHeight: 2000
      Loader {
        width: parent.width
        height: 2000
        Component.onCompleted: setSource("qrc:/Tarsil/Proxies/NodeMapPage.qml", { map: nodes, takesWheel: false })
      }
    })");
    QWheelEvent turn({400, 300}, {400, 300}, {}, {0, -120}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(window.window.get(), &turn);
    QTRY_VERIFY(window.item("page")->property("contentY").toDouble() > 0);
  }

  // What bars and menu leave of the least window.
  void aLowWindowShowsWholeNodes() {
    Page page;
    ThemeColors::of(page.engine).setProperty("textScale", 1.4);
    page.window->resize(380, 290);
    QTRY_VERIFY(page.item("tarsil-node-status-list")->width() < 380);
    QVERIFY(page.item("tarsil-node-status-scrollable-list")->height() >
            page.item("tarsil-node-row-London 0")->height());
  }

  void ratesAndShares() {
    QStringList rates;
    for (const double rate : {1.0, 1.5, 0.75, 2.25, 10.0}) rates.append(nodeRateText(rate));
    QCOMPARE(rates.join(u' '), "1x 1.5x 0.75x 2.25x 10x");
    QCOMPARE(nodeRateText({}), "--");
    using enum XboardNodeDisplayStatus;
    QCOMPARE(availabilityOf({online, offline, unknown, online}), 50);
    QCOMPARE(availabilityOf({unknown, unknown}), std::nullopt);
    QCOMPARE(availabilityOf({}), std::nullopt);
  }
};
QTEST_MAIN(NodeStatusPageTest)
#include "node_status_page_test.moc"
