#include <benchmark/benchmark.h>

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTimer>

#include "core_document.h"
#include "core_inputs.h"
#include "settings_defaults.h"

// What it takes to make the core's document of a profile with 50,000 rules and 2,000 nodes, beside parsing and dumping
// the same content as JSON. The first must not take three times as long as the second.

Json largeProfile() {
  Json profile{{"port", 7890}, {"mode", "rule"}, {"proxies", Json::array()}, {"rules", Json::array()}};
  Json names = Json::array();
  for (int i = 0; i < 2000; ++i) {
    const std::string number = std::to_string(i), name = "🇭🇰 香港 " + number + " | IEPL";
    names.push_back(name);
    profile["proxies"].push_back({{"name", name},
                                  {"type", "vmess"},
                                  {"server", "node" + number + ".example.com"},
                                  {"port", 443},
                                  {"uuid", "b831381d-6324-4d53-ad4f-8cda48b30811"},
                                  {"alterId", 0},
                                  {"cipher", "auto"},
                                  {"udp", true},
                                  {"tls", true},
                                  {"network", "ws"},
                                  {"ws-opts", {{"path", "/ray"}, {"headers", {{"Host", "cdn.example.com"}}}}}});
  }
  profile["proxy-groups"] = Json::array({{{"name", "🚀 节点选择"}, {"type", "select"}, {"proxies", names}}});
  for (int i = 0; i < 49'999; ++i)
    profile["rules"].push_back("DOMAIN-SUFFIX,site" + std::to_string(i) + ".example.com,🚀 节点选择");
  profile["rules"].push_back("MATCH,🚀 节点选择");
  return profile;
}

const QByteArray profileText = dumpJson(largeProfile());

CoreConfigInputs inputsFor(Json profile) {
  return {.profilesDirectory = "/home/profiles",
          .profileId = 7,
          .profileConfig = std::move(profile),
          .patch = storedConfigDefaults({}).patchClashConfig,
          .defaultTestUrl = "https://test.example.com/204"};
}

void parseAndDump(benchmark::State &state) {
  for (auto _ : state) benchmark::DoNotOptimize(dumpJson(parseJson(profileText)));
}
BENCHMARK(parseAndDump)->Unit(benchmark::kMillisecond);

// Begins with the core's answer as text, as the other one does.
void parseAndMakeDocument(benchmark::State &state) {
  for (auto _ : state) benchmark::DoNotOptimize(generateCoreConfig(inputsFor(parseJson(profileText))));
}
BENCHMARK(parseAndMakeDocument)->Unit(benchmark::kMillisecond);

// How long the event loop stands still at most while the program prepares the document.
void eventLoopPause(benchmark::State &state) {
  qint64 longest = 0;
  QElapsedTimer sinceLastTurn;
  QTimer turns;
  QObject::connect(&turns, &QTimer::timeout, [&] { longest = qMax(longest, sinceLastTurn.nsecsElapsed()); });
  QObject::connect(&turns, &QTimer::timeout, [&] { sinceLastTurn.start(); });
  for (auto _ : state) {
    state.PauseTiming();
    CoreConfigInputs inputs = inputsFor(parseJson(profileText));
    turns.start(0);
    sinceLastTurn.start();
    state.ResumeTiming();
    QCoro::waitFor(runCoreConfigWorker(std::move(inputs)));
    turns.stop();
  }
  state.counters["longest_ms"] = longest / 1e6;
}
BENCHMARK(eventLoopPause)->Unit(benchmark::kMillisecond)->UseRealTime();

int main(int argc, char **argv) {
  QCoreApplication application(argc, argv);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
