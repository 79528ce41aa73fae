#pragma once

#include "command_runner.h"

// For a POSIX shell: runs the commands, each only if those before it worked.
QString shellText(const QList<OsCommand> &commands);

// Runs the text in a shell with an administrator's rights. The system asks the user for his password, and the prompt
// tells him what for; the exit code isn't 0 if he refuses.
OsCommand asAdministrator(const QString &shellText, const QString &prompt);

enum class AuthorizeCode { none, success, error };

// For TUN the core has to run as root: its file belongs to root and has the set-user-id bit.
QCoro::Task<bool> isCoreExecutablePrivileged(CommandRunner system, QString path);

// The system doesn't make a change even if the user allows it: the disk can't be written, or he is no administrator.
// The text tells why, mostly in the system's own words.
struct ChangeDenied : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Asks the user to allow that for as long as the asker lives, unless it is so already. An error is his refusal. Throws
// ChangeDenied, and ProcessStartFailure when there is nothing to ask with.
QCoro::Task<AuthorizeCode> authorizeCoreExecutable(CommandRunner system, QString path, const QObject *asker);
