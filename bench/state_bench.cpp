#include <benchmark/benchmark.h>

#include "app_state.h"
#include "records/settings.h"

// What it costs to derive all that the views show from a large subscription: 2,000 nodes in 50 groups. Each has to fit
// into one frame, which is 16 ms.

constexpr int nodeCount = 2000;
constexpr int groupCount = 50;
static const QString testUrl = "https://www.gstatic.com/generate_204";

static QString nodeName(int node) { return QStringLiteral("香港 IEPL 专线 %1").arg(node, 4); }

// The core's answer as it is after each refresh: equal texts, but no shared ones.
static QList<Group> groupsWith(int membersOfEach, int chosen) {
  QList<Group> groups;
  for (int group = 0; group < groupCount; ++group) {
    Group &added = groups.emplaceBack();
    added.name = QStringLiteral("Group %1").arg(group);
    added.now = nodeName(chosen);
    for (int member = 0; member < membersOfEach; ++member)
      added.all.append({.name = nodeName((group * membersOfEach + member) % nodeCount), .type = "Shadowsocks"});
  }
  return groups;
}

static DelayTable delays(int offset) {
  DelayTable table;
  for (int node = 0; node < nodeCount; ++node) table[testUrl].insert(nodeName(node), offset + node % 300);
  return table;
}

static AppState &sharedState() {
  static AppState state({.currentProfileId = 1, .appSettingProps = {.testUrl = testUrl}});
  state.profilesProvider.set({{.id = 1}});
  return state;
}

// The groups came from the core. The argument is how many nodes each one lists.
static void showGroups(benchmark::State &bench) {
  AppState &state = sharedState();
  int chosen = 0;
  for (auto _ : bench) {
    bench.PauseTiming();
    QList<Group> groups = groupsWith(int(bench.range(0)), ++chosen % 2);
    groups[chosen % groupCount].icon = QString::number(chosen);  // so that there is something new to show
    bench.ResumeTiming();
    state.groupsProvider.set(groups);
    benchmark::DoNotOptimize(state.trayStateProvider.read().groups.size());
  }
}
BENCHMARK(showGroups)->Arg(nodeCount / groupCount)->Arg(nodeCount)->Unit(benchmark::kMillisecond);

// A test has ended: every node and group is asked for its latency.
static void showLatencies(benchmark::State &bench) {
  AppState &state = sharedState();
  state.groupsProvider.set(groupsWith(nodeCount / groupCount, 0));
  const DelayTable tables[] = {delays(20), delays(30)};
  QStringList names;
  for (int node = 0; node < nodeCount; ++node) names.append(nodeName(node));
  for (const Group &group : state.groupsProvider.read()) names.append(group.name);
  int round = 0;
  for (auto _ : bench) {
    state.delayDataSourceProvider.set(tables[++round % 2]);
    for (const QString &name : names) benchmark::DoNotOptimize(state.delayOf(name));
  }
}
BENCHMARK(showLatencies)->Unit(benchmark::kMillisecond);

// The user opened another page in a window of another width, chose a node and switched the mode.
static void navigate(benchmark::State &bench) {
  AppState &state = sharedState();
  state.groupsProvider.set(groupsWith(nodeCount / groupCount, 0));
  int round = 0;
  for (auto _ : bench) {
    const bool odd = ++round % 2;
    state.viewSizeProvider.set({odd ? 500.0 : 1280.0, 720});
    state.currentPageLabelProvider.set(odd ? PageLabel::proxies : PageLabel::dashboard);
    state.profilesProvider.update(
        [&](QList<Profile> &profiles) { profiles.first().selectedMap.insert("Group 0", nodeName(odd)); });
    state.patchClashConfigProvider.update([&](PatchClashConfig &core) { core.mode = odd ? Mode::rule : Mode::global; });
  }
}
BENCHMARK(navigate)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
