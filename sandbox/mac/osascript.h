#pragma once

#include "tools.h"

// Asks the user for his password, and runs the commands of "do shell script … with administrator privileges" as root.
Answer osascript(const Call &call, const std::function<Answer(const Call &)> &run);
