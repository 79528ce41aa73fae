#include "peer_identity.h"

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

bool PeerIdentity::isTrusted() const { return user == geteuid() || user == 0; }

PeerIdentity peerIdentity(qintptr socket) {
  PeerIdentity peer;
#ifdef Q_OS_MACOS
  gid_t group = 0;
  pid_t process = 0;
  socklen_t size = sizeof(process);
  getpeereid(int(socket), &peer.user, &group);
  getsockopt(int(socket), SOL_LOCAL, LOCAL_PEERPID, &process, &size);
  peer.processId = process;
#else
  ucred credentials{};
  socklen_t size = sizeof(credentials);
  if (getsockopt(int(socket), SOL_SOCKET, SO_PEERCRED, &credentials, &size) == 0)
    peer = {credentials.uid, credentials.pid};
#endif
  return peer;
}
