#include <benchmark/benchmark.h>

#include <QTemporaryDir>

#include "event_log.h"

// What recording an event costs its caller, and what writing its line costs the disk. The first stays below a tenth of
// the second. The files lie in the folder where this is started, which must not be one in memory.

const QTemporaryDir folder("event_log_bench-XXXXXX");

void recordCounts(benchmark::State &state) {
  EventLog log([] { return folder.path(); });
  for (auto _ : state) log.record("api.request.completed", {{"source", "cache"}, {"attempt", 2}, {"elapsed_ms", 120}});
}
BENCHMARK(recordCounts);

void recordFailure(benchmark::State &state) {
  EventLog log([] { return folder.path(); });
  for (auto _ : state)
    log.record("api.request.failed",
               {{"source", "network"},
                {"error_type", "ApiNetworkException"},
                {"error", "GET https://api.example.com/v1/user?token=0a1b failed after 3 s: Connection refused"}});
}
BENCHMARK(recordFailure);

void writeLine(benchmark::State &state) {
  EventFiles files(folder.path(), {});
  const QByteArrayList line{QByteArray(250, 'x') + '\n'};
  for (auto _ : state) files.append(line, true);
}
BENCHMARK(writeLine)->UseRealTime();

BENCHMARK_MAIN();
