#pragma once

#include <unistd.h>
#include <QTcpServer>

// A port on which nothing listens, for somebody who opens it later. The system gives none of these away by itself, and
// tests that run beside each other begin at different ones.
inline int freePort() {
  constexpr int first = 10000, count = 20000;
  static int next = getpid() * 37 % count;
  for (;;) {
    next = (next + 1) % count;
    if (QTcpServer().listen(QHostAddress::LocalHost, first + next)) return first + next;
  }
}
