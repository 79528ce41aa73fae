#pragma once

#include <benchmark/benchmark.h>

#include <QWheelEvent>

#include "../tests/widgets/test_window.h"

// What a frame of a view costs the program, while a person uses it: the processor time of its event loop, up to the
// commands for the graphics card. A screen wants a frame every 16 ms; `late` of the `frames` took longer, the longest
// `worst_ms`.

inline double processorMilliseconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

struct MeasuredWindow : TestWindow {
  void turnWheel(QPointF place) {
    QWheelEvent turn(place, place, {}, {0, -120}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(window.get(), &turn);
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
