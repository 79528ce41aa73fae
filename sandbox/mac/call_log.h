#pragma once

#include "tools.h"

// Adds a line to "mac-calls.jsonl". A call that still waits has no exit code yet; it gets another line when it ends.
void writeDown(const Call &call, std::optional<int> exit);
