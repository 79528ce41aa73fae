#include <benchmark/benchmark.h>

#include "../tests/core/test_connection.h"
#include "../tests/foundation/event_loop_stall.h"

// What the program adds to what the core needs: from the press to the first byte through the local port, beside the
// core's own calls alone. The difference stays below 250 ms. The event loop's longest standstill meanwhile
// is `stall_ms`.

// 2,000 nodes and 50,000 rules, as the largest subscriptions have them.
static QByteArray largeProfile() {
  QByteArray nodes, names, rules;
  for (int i = 0; i < 2000; ++i) {
    const QByteArray name = "Node " + QByteArray::number(i);
    nodes += "  - {name: " + name + ", type: ss, server: a.test, port: 1}\n";
    names += (i ? ", " : "") + name;
  }
  for (int i = 0; i < 50'000; ++i) rules += "  - DOMAIN," + QByteArray::number(i) + ".example.com,Nodes\n";
  return "proxies:\n" + nodes + "proxy-groups:\n  - {name: Nodes, type: select, proxies: [" + names + "]}\nrules:\n" +
         rules + "  - MATCH,Nodes\n";
}

static QByteArray profileOf(const benchmark::State &state) { return state.range(0) ? largeProfile() : profileText; }

static void coreAlone(benchmark::State &state) {
  TestConnection it(profileOf(state));
  resultOf(it.connection.applyConfiguration({}));
  for (auto _ : state) {
    resultOf(it.api.getConfig(7));
    resultOf(it.api.setupConfig({}));
    resultOf(it.api.getProxies());
    resultOf(it.api.getExternalProviders());
    resultOf(it.api.startListener());
    it.load();
    state.PauseTiming();
    resultOf(it.api.stopListener());
    state.ResumeTiming();
  }
}
BENCHMARK(coreAlone)->ArgName("large")->Arg(0)->Arg(1)->UseRealTime()->Unit(benchmark::kMillisecond);

static void fromPressToFirstByte(benchmark::State &state) {
  TestConnection it(profileOf(state));
  const EventLoopStall stall;
  for (auto _ : state) {
    resultOf(it.connection.toggleConnection());
    if (it.load() != "hello") std::abort();
    state.PauseTiming();
    resultOf(it.connection.toggleConnection());
    state.ResumeTiming();
  }
  state.counters["stall_ms"] = stall.longest();
}
BENCHMARK(fromPressToFirstByte)->ArgName("large")->Arg(0)->Arg(1)->UseRealTime()->Unit(benchmark::kMillisecond);

int main(int argc, char **argv) {
  const QCoreApplication application(argc, argv);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
