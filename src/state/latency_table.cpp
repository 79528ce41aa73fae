#include "latency_table.h"

static void store(Provider<DelayTable> &table, const Delay &test, int latency) {
  const auto known = table.read().value(test.url);
  if (known.contains(test.name) && known[test.name] == latency) return;
  table.update([&](DelayTable &latencies) { latencies[test.url][test.name] = latency; });
}

void beginProxyTest(Provider<DelayTable> &table, const Delay &test) { store(table, test, 0); }

void recordProxyDelay(Provider<DelayTable> &table, const Delay &result) {
  const int measured = result.successful.value_or(true) ? result.value.value_or(0) : 0;
  store(table, result, measured > 0 ? measured : -1);
}

void giveUpProxyTest(Provider<DelayTable> &table, const Delay &test) {
  if (table.read().value(test.url).value(test.name, -1) == 0) store(table, test, -1);
}
