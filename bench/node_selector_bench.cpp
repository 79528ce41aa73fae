#include "node_selector_controller.h"
#include "nodes_screen.h"

// What the frames of the node selector cost; see nodes_screen.h.
//
//   xvfb-run -s "-screen 0 1400x1000x24" build/bench/node_selector_bench

namespace {

struct Screen : NodesScreen {
  Screen() {
    engine.rootContext()->setContextProperty("asker", &program.dialogs);
    show("DialogHost { dialogs: asker }");
    engine.setIncubationController(window->incubationController());  // as in the program
  }
  ~Screen() { window.reset(); }

  void open() {
    selector.openNodeSelectorDialog();
    QTest::qWait(1000);
  }

  const CurrentGroup current{program.state, program.connection, program.proxies};
  NodeSelectorController selector{
      {program.state, program.backendNodes, program.proxies, program.toasts, {}}, current, program.dialogs};
};

}  // namespace

static void atRest(benchmark::State &state) {
  Screen screen;
  screen.open();
  screen.run(state, 60, [](int) {});
}

// The first time, its parts are loaded as well.
static void opening(benchmark::State &state) {
  Screen screen;
  if (state.range(0)) {
    screen.open();
    screen.press(Qt::Key_Escape);
    QTest::qWait(1000);
  }
  screen.run(state, 30, [&](int frame) {
    if (frame == 5) screen.selector.openNodeSelectorDialog();
  });
}

static void scrolling(benchmark::State &state) {
  Screen screen;
  screen.open();
  screen.run(state, 200, [&](int) { screen.turnWheel({900, 500}); });
}

static void scrollingWhileResultsComeIn(benchmark::State &state) {
  Screen screen;
  screen.open();
  screen.run(state, 200, [&](int frame) {
    screen.turnWheel({900, 500});
    screen.takeResults(frame);
  });
}

static void searching(benchmark::State &state) {
  Screen screen;
  screen.open();
  const QStringList texts{"1", "12", "123", "12", "1", "iepl", ""};
  screen.run(state, 70, [&](int frame) { screen.selector.setQuery(texts[frame % texts.size()]); });
}

static void sorting(benchmark::State &state) {
  Screen screen;
  screen.open();
  for (int batch = 0; batch < nodeCount / 16; ++batch) screen.takeResults(batch);
  screen.run(state, 40, [&](int frame) { screen.selector.setSort(NodeSelectorController::NodeSort(frame % 4)); });
}

static void changingGroups(benchmark::State &state) {
  Screen screen;
  screen.open();
  screen.run(state, 50, [&](int frame) { screen.selector.chooseGroup(screen.selector.groupNames()[frame % 50]); });
}

MEASURE(atRest);
MEASURE(opening)->ArgName("again")->Arg(0)->Arg(1);
MEASURE(scrolling);
MEASURE(scrollingWhileResultsComeIn);
MEASURE(searching);
MEASURE(sorting);
MEASURE(changingGroups);

int main(int argc, char **argv) { return measureFrames(argc, argv); }
