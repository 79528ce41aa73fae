#pragma once

#include "live_state.h"

// Stores how a finished latency test ended: the measured milliseconds, or -1 if it failed.
void recordProxyDelay(Provider<DelayTable> &table, const Delay &result);
