#include "node_map_controller.h"
#include "node_status_controller.h"
#include "nodes_screen.h"

// What the frames of the node page cost, with a marker for each node on its map; see nodes_screen.h.
//
//   xvfb-run -s "-screen 0 1400x1000x24" build/bench/node_status_bench

namespace {

struct Screen : NodesScreen {
  Screen() {
    program.state.currentPageLabelProvider.set(PageLabel::proxies);
    engine.rootContext()->setContextProperty("page", &status);
    show(R"(Loader {
      anchors.fill: parent
      Component.onCompleted: setSource("qrc:/Tarsil/Proxies/NodeStatusView.qml", { status: page })
    })");
    QTest::qWait(1000);
  }
  ~Screen() { window.reset(); }

  void moveMouse(QPointF place, QEvent::Type type = QEvent::MouseMove) {
    const auto button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
    QMouseEvent event(type, place, place, button, Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(window.get(), &event);
  }

  CurrentGroup current{program.state, program.connection, program.proxies};
  NodeMapController map{program.state, program.backendNodes, current, PageLabel::proxies,
                        NodeMapController::Members::nodes};
  NodeStatusController status{
      {program.state, program.backendNodes, program.proxies, program.toasts, {}}, current, map, program.services};
};

constexpr QPointF onMap(250, 400), onList(900, 500);

}  // namespace

static void atRest(benchmark::State &state) {
  Screen screen;
  screen.run(state, 60, [](int) {});
}

static void draggingTheMap(benchmark::State &state) {
  Screen screen;
  screen.moveMouse(onMap, QEvent::MouseButtonPress);
  screen.run(state, 200,
             [&](int frame) { screen.moveMouse(onMap + QPointF(150 * std::sin(0.1 * frame), frame / 2.0)); });
}

static void zoomingTheMap(benchmark::State &state) {
  Screen screen;
  screen.run(state, 200, [&](int frame) {
    const int turn = frame % 100 < 50 ? 30 : -30;
    QWheelEvent wheel(onMap, onMap, {}, {0, turn}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(screen.window.get(), &wheel);
  });
}

static void scrollingWhileResultsComeIn(benchmark::State &state) {
  Screen screen;
  screen.run(state, 200, [&](int frame) {
    screen.turnWheel(onList);
    screen.takeResults(frame);
  });
}

static void choosingNodes(benchmark::State &state) {
  Screen screen;
  screen.run(state, 50, [&](int frame) { screen.status.chooseNode(nodeName(frame)); });
}

MEASURE(atRest);
MEASURE(draggingTheMap);
MEASURE(zoomingTheMap);
MEASURE(scrollingWhileResultsComeIn);
MEASURE(choosingNodes);

int main(int argc, char **argv) { return measureFrames(argc, argv); }
