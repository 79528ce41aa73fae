#pragma once

#include "../tests/proxies/nodes_program.h"
#include "latency_table.h"
#include "measured_window.h"

// A view with 2,000 nodes in 50 groups.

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

struct ManyNodes {
  ManyNodes() {
    program.state.groupsProvider.set(manyGroups());
    program.backendNodes.backendNodesProvider.set(std::make_shared<const ServerNodeList>(manyServerNodes()));
    program.backendNodes.backendNodesCurrentProvider.set(true);
  }
  NodesProgram program;
};

// Whoever adds a controller closes the window before that ends.
struct NodesScreen : ManyNodes, MeasuredWindow {
  // Sixteen tests end, and sixteen others begin.
  void takeResults(int frame) {
    Provider<DelayTable> &table = program.state.delayDataSourceProvider;
    for (int i = 0; i < 16; ++i) {
      recordProxyDelay(table, {.name = nodeName(980 + frame * 16 + i), .value = 20 + i});
      beginProxyTest(table, {.name = nodeName(980 + frame * 16 + 16 + i)});
    }
  }
};
