#pragma once

#include <sys/types.h>
#include <QtGlobal>

// Who stands at the other end of a local socket, as the system knows it.
struct PeerIdentity {
  uid_t user = uid_t(-1);
  qint64 processId = 0;

  // This user's own processes may talk with the program, and those of root, as which the core runs for TUN.
  bool isTrusted() const;
};

PeerIdentity peerIdentity(qintptr socket);
