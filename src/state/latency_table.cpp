#include "latency_table.h"

void recordProxyDelay(Provider<DelayTable> &table, const Delay &result) {
  const int measured = result.successful.value_or(true) ? result.value.value_or(0) : 0;
  const int latency = measured > 0 ? measured : -1;
  if (table.read().value(result.url).value(result.name) == latency) return;
  table.update([&](DelayTable &latencies) { latencies[result.url][result.name] = latency; });
}
