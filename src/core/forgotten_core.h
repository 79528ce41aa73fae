#pragma once

#include "command_runner.h"

// A core that hangs doesn't notice that its program was killed, and keeps the port. So each run notes its core's
// process in a file, and the next one ends it.

void noteCoreProcess(const QString &path, qint64 process);

// The executable tells whether the number isn't another program's by now.
QCoro::Task<> endForgottenCore(QString path, CommandRunner system, QString executable);
