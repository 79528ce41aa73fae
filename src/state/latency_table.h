#pragma once

#include "live_state.h"

// Marks a latency test as running.
void beginProxyTest(Provider<DelayTable> &table, const Delay &test);

// Stores how a finished latency test ended: the measured milliseconds, or -1 if it failed.
void recordProxyDelay(Provider<DelayTable> &table, const Delay &result);

// For a test without a result: it counts as failed, unless a newer result stands there.
void giveUpProxyTest(Provider<DelayTable> &table, const Delay &test);
