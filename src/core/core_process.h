#pragma once

#include "child_process.h"

// 32 hexadecimal digits that nobody can guess.
QString newSessionToken();

// Where the core finds the program; another one for each run of the program.
QString newCoreSocketPath();

// A program that is killed before its core has connected leaves its socket behind. One that lives needs its own only
// for seconds.
void removeForgottenSockets();

// Starts the core, which connects to the socket. What it prints goes to the log.
std::shared_ptr<ChildProcess> startCore(const QString &executable, const QString &socketPath);

struct CoreProcessLimits {
  std::chrono::milliseconds connection = std::chrono::seconds(10);
  std::chrono::milliseconds end = std::chrono::seconds(10);
  std::chrono::milliseconds endAfterKill = std::chrono::seconds(2);
};

// Asks the core to end, and kills it if it doesn't. Even then it may run on, if the system holds it.
QCoro::Task<> endCore(std::shared_ptr<ChildProcess> core, CoreProcessLimits limits);
