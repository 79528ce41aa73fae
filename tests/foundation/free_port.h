#pragma once

#include <netinet/in.h>
#include <unistd.h>

// A port for somebody who opens it later. Until this test's program ends, the system gives it to nobody who doesn't ask
// for it by its number, and no other test gets it.
inline int freePort() {
  constexpr int first = 10000, count = 20000;
  static int next = getpid();
  const int holder = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  do address.sin_port = htons(first + next++ % count);
  while (bind(holder, reinterpret_cast<sockaddr *>(&address), sizeof address) != 0);
  constexpr int yes = 1;
  setsockopt(holder, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);  // only now, or a second holder could have it too
  return ntohs(address.sin_port);
}
