#pragma once

#include "tools.h"

// Whether the user gives his password. Waits until he has decided.
bool userGrants(const Call &call);

// Asks the user for his password, and runs the commands of "do shell script … with administrator privileges" as root.
Answer osascript(const Call &call, const std::function<Answer(const Call &)> &run);
