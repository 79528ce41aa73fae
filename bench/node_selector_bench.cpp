#include <benchmark/benchmark.h>

#include <QWheelEvent>

#include "../tests/proxies/nodes_program.h"
#include "../tests/widgets/test_window.h"
#include "latency_table.h"
#include "node_selector_controller.h"

// What a frame of the node selector costs the program with 2,000 nodes in 50 groups, while a person uses it: the
// processor time of its event loop, up to the commands for the graphics card. A screen wants a frame every 16 ms;
// `late` of the `frames` took longer, the longest `worst_ms`.
//
//   xvfb-run -s "-screen 0 1400x1000x24" build/bench/node_selector_bench

constexpr int nodeCount = 2000;

static QString nodeName(int number) { return "香港 " + QString::number(number % nodeCount) + " IEPL"; }

static QList<Group> manyGroups() {
  QList<Proxy> nodes;
  for (int i = 0; i < nodeCount; ++i) nodes.append({.name = nodeName(i), .type = "Trojan"});
  QList<Group> groups{{.all = nodes, .now = nodeName(1000), .name = "All"}};
  for (int i = 1; i < 50; ++i)
    groups.append({.all = nodes.mid(i * 40, 40), .now = nodeName(i * 40), .name = "Group " + QString::number(i)});
  return groups;
}

static QList<ServerNode> manyServerNodes() {
  QList<ServerNode> nodes;
  for (int i = 0; i < nodeCount; ++i) nodes.append({.name = nodeName(i), .raw = {{{"is_online", 1}}}});
  return nodes;
}

namespace {

double processorMilliseconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// It outlives the window.
struct Controllers {
  Controllers() {
    program.state.groupsProvider.set(manyGroups());
    program.backendNodes.backendNodesProvider.set(std::make_shared<const ServerNodeList>(manyServerNodes()));
    program.backendNodes.backendNodesCurrentProvider.set(true);
  }

  NodesProgram program;
  Dialogs dialogs;
  NodeSelectorController selector{program.state, program.backendNodes, program.proxies, dialogs, program.toasts, {}};
};

struct Screen : Controllers, TestWindow {
  Screen() {
    engine.rootContext()->setContextProperty("asker", &dialogs);
    show("DialogHost { dialogs: asker }");
    engine.setIncubationController(window->incubationController());  // as in the program
  }

  void open() {
    selector.openNodeSelectorDialog();
    QTest::qWait(1000);
  }

  void turnWheel() {
    const QPointF place(900, 500);
    QWheelEvent turn(place, place, {}, {0, -120}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(window.get(), &turn);
  }

  // Sixteen tests end, and sixteen others begin.
  void takeResults(int frame) {
    Provider<DelayTable> &table = program.state.delayDataSourceProvider;
    for (int i = 0; i < 16; ++i) {
      recordProxyDelay(table, {.name = nodeName(980 + frame * 16 + i), .value = 20 + i});
      beginProxyTest(table, {.name = nodeName(980 + frame * 16 + 16 + i)});
    }
  }

  // Does something in each frame, and notes what the frame costs.
  void run(benchmark::State &state, int frames, const std::function<void(int frame)> &act) {
    QList<double> times;
    double start = 0;
    const auto drawn = QObject::connect(window.get(), &QQuickWindow::frameSwapped,
                                        [&] { times.append(processorMilliseconds() - start); });
    for (auto _ : state)
      while (times.size() < frames) {
        const qsizetype frame = times.size();
        start = processorMilliseconds();
        act(int(frame));
        window->update();
        while (times.size() == frame) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
      }
    QObject::disconnect(drawn);
    state.counters["frames"] = double(times.size());
    state.counters["late"] = double(std::count_if(times.begin(), times.end(), [](double ms) { return ms > 16; }));
    state.counters["worst_ms"] = *std::max_element(times.begin(), times.end());
    state.counters["mean_ms"] = std::accumulate(times.begin(), times.end(), 0.0) / double(times.size());
  }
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
  screen.run(state, 200, [&](int) { screen.turnWheel(); });
}

static void scrollingWhileResultsComeIn(benchmark::State &state) {
  Screen screen;
  screen.open();
  screen.run(state, 200, [&](int frame) {
    screen.turnWheel();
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

#define MEASURE(action) BENCHMARK(action)->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond)
MEASURE(atRest);
MEASURE(opening)->ArgName("again")->Arg(0)->Arg(1);
MEASURE(scrolling);
MEASURE(scrollingWhileResultsComeIn);
MEASURE(searching);
MEASURE(sorting);
MEASURE(changingGroups);

int main(int argc, char **argv) {
  qputenv("QSG_RENDER_LOOP", "basic");  // drawing counts
  const QGuiApplication application(argc, argv);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
