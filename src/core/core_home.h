#pragma once

#include "app_paths.h"
#include "command_runner.h"

// What the core finds in its folder when it begins: the right to write there, and the geo data that came with the
// program. Throws if a file can't be written.
QCoro::Task<> prepareCoreHome(AppPaths paths, QString shippedData, CommandRunner system);
