#pragma once

#include <sys/types.h>

// What the system has in <unistd.h> and <sys/un.h>, as far as peer_identity.cpp needs it.

constexpr int SOL_LOCAL = 0;
constexpr int LOCAL_PEERPID = 2;

int getpeereid(int socket, uid_t *user, gid_t *group);
