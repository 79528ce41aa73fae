#pragma once

#include <benchmark/benchmark.h>

#include <QWheelEvent>

#include "../tests/proxies/nodes_program.h"
#include "../tests/widgets/test_window.h"
#include "latency_table.h"

// What a frame of a view with 2,000 nodes in 50 groups costs the program, while a person uses it: the processor time of
// its event loop, up to the commands for the graphics card. A screen wants a frame every 16 ms; `late` of the `frames`
// took longer, the longest `worst_ms`.

constexpr int nodeCount = 2000;

inline QString nodeName(int number) {
  static const QStringList places{"香港",    "Taiwan",    "Tokyo",  "Seoul",  "Singapore", "USA",   "Toronto",
                                  "London",  "Frankfurt", "Paris",  "荷兰",   "Moscow",    "India", "Thailand",
                                  "Vietnam", "Malaysia",  "菲律宾", "Sydney", "Indonesia", "China"};
  return places[number % places.size()] + ' ' + QString::number(number % nodeCount) + " IEPL";
}

inline QList<Group> manyGroups() {
  QList<Proxy> nodes;
  for (int i = 0; i < nodeCount; ++i) nodes.append({.name = nodeName(i), .type = "Trojan"});
  QList<Group> groups{{.all = nodes, .now = nodeName(1000), .name = "All"}};
  for (int i = 1; i < 50; ++i)
    groups.append({.all = nodes.mid(i * 40, 40), .now = nodeName(i * 40), .name = "Group " + QString::number(i)});
  return groups;
}

inline QList<ServerNode> manyServerNodes() {
  QList<ServerNode> nodes;
  for (int i = 0; i < nodeCount; ++i) nodes.append({.name = nodeName(i), .raw = {{{"is_online", 1}}}});
  return nodes;
}

inline double processorMilliseconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

struct ManyNodes {
  ManyNodes() {
    program.state.groupsProvider.set(manyGroups());
    program.backendNodes.backendNodesProvider.set(std::make_shared<const ServerNodeList>(manyServerNodes()));
    program.backendNodes.backendNodesCurrentProvider.set(true);
  }
  NodesProgram program;
};

// Whoever adds a controller closes the window before that ends.
struct NodesScreen : ManyNodes, TestWindow {
  void turnWheel(QPointF place) {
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

#define MEASURE(action) BENCHMARK(action)->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond)

inline int measureFrames(int argc, char **argv) {
  qputenv("QSG_RENDER_LOOP", "basic");  // drawing counts
  const QGuiApplication application(argc, argv);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
  return 0;
}
