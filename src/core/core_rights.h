#pragma once

#include "command_runner.h"

// Runs the commands, each only if those before it worked, with an administrator's rights. The system asks the user for
// his password; the exit code isn't 0 if he refuses.
OsCommand asAdministrator(const QList<OsCommand> &commands);

enum class AuthorizeCode { none, success, error };

// For TUN the core has to run as root: its file belongs to root and has the set-user-id bit.
QCoro::Task<bool> isCoreExecutablePrivileged(CommandRunner system, QString path);

// Asks the user to allow that, unless it is so already. Throws ProcessStartFailure when there is nothing to ask with.
QCoro::Task<AuthorizeCode> authorizeCoreExecutable(CommandRunner system, QString path);
